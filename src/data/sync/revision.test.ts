/*
 * Checks the arithmetic of revisions and progress without a database: `pullUntilRevision` gets its
 * answers from a prepared list.
 */
import { companionSyncProgressRatio } from "./progress";
import { normalizeRevision, pullUntilRevision } from "./revision";

// In the second case 5 is above 3, so pulling goes on; the next 5 brings nothing new and ends it
// short of 10.
test.each([
  ["nothing to wait for", 10, 10, [], 10],
  ["stops when a pull brings nothing new", 3, 10, [5, 5], 5],
  ["may pass the target", 3, 10, [6, 12], 12],
])("pulls until a revision: %s", async (_, start, target, answers, reached) => {
  const left = [...answers];
  const reported: number[] = [];
  const result = await pullUntilRevision(
    start,
    target,
    async () => left.shift()!,
    (revision) => reported.push(revision),
  );
  // An empty `left` proves that no pull was left out.
  expect([result, reported, left]).toEqual([reached, answers, []]);
});

test("revisions and progress stay in their ranges", () => {
  expect([7.9, "12", 5n, -1, Infinity, "x", null, undefined].map(normalizeRevision)).toEqual([7, 12, 5, 0, 0, 0, 0, 0]);
  const ratios = [
    [10, 15, 20],
    [10, 15, 10],
    [10, 25, 20],
    [10, 5, 20],
  ] as const;
  // The first is (15 - 10) / (20 - 10); a target equal to the start gives 0.
  expect(ratios.map(([start, current, target]) => companionSyncProgressRatio(start, current, target))).toEqual([
    0.5, 0, 1, 0,
  ]);
});
