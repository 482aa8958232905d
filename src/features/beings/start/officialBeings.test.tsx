import { composeInstruction, officialBeingOf } from "./officialBeings";

test("a character's instruction holds all that is known, and what the user adds", () => {
  const t = (key: string) => key.split(".").at(-1)!;
  expect(officialBeingOf(["kestin"])).toBe("oluma");
  expect(composeInstruction("kestin", "  ", t)).toBe("identity\n\npersonality\n\nrelationship\n\ninstruction");
  expect(composeInstruction("kestin", " warm ", t)).toMatch(/\n\nsupplement：warm$/);
});
