import { characters, cutCharacters, firstCharacter } from "./text";

test("emoji, flags and accents count as one character each", () => {
  expect(characters("a👩‍👩‍👧🇨🇳👍🏽e\u0301中")).toEqual(["a", "👩‍👩‍👧", "🇨🇳", "👍🏽", "e\u0301", "中"]);
  expect(firstCharacter("  👩‍🚀 Ada")).toBe("👩‍🚀");
  expect(firstCharacter("   ")).toBe("");
  expect(cutCharacters("👍🏽👍🏽👍🏽", 2)).toBe("👍🏽👍🏽");
});
