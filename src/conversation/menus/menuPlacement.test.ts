import { placeMenu } from "./menuPlacement";

// The container doesn't begin at the window's corner, because results are relative to the container.
const container = { x: 20, y: 100, width: 320, height: 600 };
const anchorAt = (x: number, y: number) => ({ x: 20 + x, y: 100 + y, width: 40, height: 40 });
const place = (x: number, y: number, contentHeight: number, options: { width?: number; above?: boolean } = {}) =>
  placeMenu({ anchor: anchorAt(x, y), container, width: 200, contentHeight, ...options });

test.each([
  ["below, its right edge at the anchor's", place(270, 10, 300), { left: 110, top: 54 }],
  ["above when asked to", place(270, 500, 300, { above: true }), { left: 110, top: 196 }],
  ["below when asked to go above without room", place(270, 100, 300, { above: true }), { top: 144 }],
  ["above where it would end past the lower margin", place(270, 500, 100), { top: 396 }],
  ["up to the lower margin where it fits neither way", place(270, 300, 400), { top: 192 }],
  ["inside the left edge", place(0, 10, 100), { left: 8 }],
  ["inside the right edge", place(300, 10, 100), { left: 112 }],
  [
    "no larger than the container",
    place(270, 300, 2_000, { width: 900 }),
    { left: 8, top: 8, width: 304, height: 584 },
  ],
])("a menu opens %s", (_where, placement, expected) => expect(placement).toMatchObject(expected));
