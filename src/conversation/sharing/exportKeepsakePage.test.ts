/*
 * Checks which limit decides exportSize's result: width (ratio 1), pixel count (20 and 40) or
 * height (100).
 */
import { exportSize } from "./exportKeepsakePage";

it.each([
  [1, 1080, 1080],
  [1 / 3, 1080, 360],
  [20, 1000, 20_000],
  [40, 707, 28_280],
  [100, 320, 32_000],
])("a page %d times as high as wide makes a picture of %d x %d", (ratio, width, height) => {
  expect(exportSize({ width: 300, height: 300 * ratio })).toEqual({ width, height });
});
