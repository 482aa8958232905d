import { contextOfTexts, hasChanges, textsOfContext, type BeingEdits } from "./beingEdits";

const context = textsOfContext({
  summaryTriggerTokens: 600,
  overlapTokens: 60,
  regressionOriginalTokens: 20,
  regressionSummaryTokens: 4,
});
const mira = { name: "Mira", description: "Paints at night.", instruction: "", context };

test.each<[string, BeingEdits, boolean]>([
  ["nothing touched", {}, false],
  ["a text changed and restored", { name: "Mira", description: "Paints at night." }, false],
  ["a text emptied", { description: "" }, true],
  ["a picture removed", { avatar: { remove: true } }, true],
  ["a context text changed", { context: { ...context, overlapTokens: "61" } }, true],
  ["a context text restored", { context: { ...context } }, false],
])("unsaved changes: %s", (_, edits, changed) => {
  expect(hasChanges(mira, edits)).toBe(changed);
});

test.each([
  ["leading zeros", { overlapTokens: "0060" }, 60],
  ["empty", { overlapTokens: "" }, undefined],
  ["zero", { overlapTokens: "0" }, undefined],
  ["not whole", { overlapTokens: "6.5" }, undefined],
  ["beyond 32 bits", { regressionOriginalTokens: "2147483648" }, undefined],
  ["an overlap as long as the trigger", { overlapTokens: "600" }, undefined],
])("context with %s", (_, change, overlap) => {
  expect(contextOfTexts({ ...context, ...change })?.overlapTokens).toBe(overlap);
});
