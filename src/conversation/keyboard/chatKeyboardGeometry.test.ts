import { chatKeyboardGeometry, keyboardLift } from "./chatKeyboardGeometry";

// The composer is 90 high. Columns: panel height, keyboard height, progress, height of the bar below the layout, and
// the expected inset.
test.each([
  ["keyboard closed", 0, 0, 0, 34, 90],
  ["keyboard open", 0, 300, 1, 0, 390],
  ["keyboard open above a bar", 0, 300, 1, 34, 356],
  ["half-way above a bar", 0, 150, 0.5, 34, 223],
  ["panel open", 240, 0, 0, 0, 330],
  ["keyboard still lower than the panel", 240, 150, 0.5, 0, 330],
  ["keyboard over the panel", 240, 300, 1, 0, 390],
  ["a strip of keys lower than the bar", 0, 20, 1, 34, 90],
  ["a floating keyboard", 0, 0, 1, 34, 90],
])("the covered band is what the composer's block covers: %s", (_case, panel, keyboard, progress, bar, covered) => {
  const { bottomInset, panelTranslation } = chatKeyboardGeometry(90, panel, -keyboard, progress, bar);
  const drawnTop = 90 + panel + keyboardLift(-keyboard, progress, bar) - panelTranslation;
  expect([bottomInset, drawnTop]).toEqual([covered, covered]);
});
