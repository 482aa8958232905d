import {
  closesOnRelease,
  largestZoom,
  pageAfterDrag,
  pageAfterRelease,
  pullAfterDrag,
  zoomDetail,
  zoomWithin,
} from "./viewerMotion";

const window = (height: number) => ({ width: 400, height });

test.each([
  [144, 0, 800, true],
  [143, 0, 800, false],
  [160, 0, 1000, true],
  [40, 900, 800, true],
  [40, 899, 800, false],
  [0, 2000, 800, false],
])("a release %d down at a speed of %d in a window %d high", (pull, velocity, height, closes) => {
  expect(closesOnRelease(pull, velocity, window(height))).toBe(closes);
});

test("pages turn by half a window or a flick, and end with the last", () => {
  expect([0.5, 0.4].map((page) => pageAfterRelease(page, 0, 400, 3))).toEqual([1, 0]);
  expect(pageAfterRelease(0, -2000, 400, 3)).toBe(1);
  expect(pageAfterRelease(2, -2000, 400, 3)).toBe(2);
  expect([pageAfterDrag(0, 300, 400, 3), pageAfterDrag(1, -200, 400, 3)]).toEqual([0, 1.5]);
  expect([pullAfterDrag({ x: 30, y: 20 }), pullAfterDrag({ x: 3, y: -40 }), pullAfterDrag({ x: 3, y: 40 })]).toEqual([
    0, 0, 40,
  ]);
  expect([zoomWithin(6, 4), zoomWithin(0.5, 4)]).toEqual([4, 1]);
});

test.each([
  ["one that fills the window", { width: 1000, height: 2000 }, 4, 2],
  ["a photo", { width: 4000, height: 2000 }, 4, 4],
  ["a long screenshot, until it is as wide as the window", { width: 1000, height: 20_000 }, 10, 6.3],
])("zooms %s", (_name, image, largest, detail) => {
  expect(largestZoom(image, { width: 400, height: 800 })).toBeCloseTo(largest);
  expect(zoomDetail(image, { width: 400, height: 800 })).toBeCloseTo(detail, 1);
});
