import { placeMenuPanel } from "./menuPanelPlacement";

const around = {
  frame: { x: 0, y: 60, width: 390, height: 700 },
  window: { width: 390, height: 844 },
  insets: { top: 24, right: 0, bottom: 0, left: 0 },
};

// The anchor's place; the panel is 200 by 80.
test.each([
  ["above, centred", { x: 100, y: 400, width: 100, height: 40 }, { left: 50, top: 248, above: true, arrowLeft: 94 }],
  ["below near the top", { x: 100, y: 80, width: 100, height: 40 }, { left: 50, top: 72, above: false, arrowLeft: 94 }],
  [
    "at the right edge",
    { x: 340, y: 400, width: 40, height: 40 },
    { left: 178, top: 248, above: true, arrowLeft: 176 },
  ],
  ["at the left edge", { x: 4, y: 400, width: 10, height: 40 }, { left: 12, top: 248, above: true, arrowLeft: 12 }],
  ["over a tall anchor", { x: 100, y: 70, width: 100, height: 690 }, { left: 50, top: 12, above: true, arrowLeft: 94 }],
])("the panel stands %s", (_case, anchor, expected) => {
  expect(placeMenuPanel({ ...around, anchor, panel: { width: 200, height: 80 } })).toEqual(expected);
});

test("a compact panel stands closer", () => {
  const anchor = { x: 100, y: 400, width: 100, height: 40 };
  expect(placeMenuPanel({ ...around, anchor, panel: { width: 200, height: 80 }, compact: true }).top).toBe(253);
});
