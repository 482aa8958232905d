import { compareIds } from "./ids";

test("ids are ordered as 64-bit integers, local ids last", () => {
  const ids = ["pending-b", "10", "9007199254740993", "9", "9007199254740992", "pending-a"];
  expect(ids.sort(compareIds)).toEqual(["9", "10", "9007199254740992", "9007199254740993", "pending-a", "pending-b"]);
  expect(compareIds("7", "7")).toBe(0);
});
