export type Size = { width: number; height: number };

/** How much an image grows to fit whole into a box. */
export function containScale(image: Size, box: Size): number {
  "worklet";
  return Math.min(box.width / image.width, box.height / image.height);
}

/** How much an image grows to leave nothing of a box uncovered. */
export function coverScale(image: Size, box: Size): number {
  "worklet";
  return Math.max(box.width / image.width, box.height / image.height);
}

export function scaled({ width, height }: Size, factor: number): Size {
  "worklet";
  return { width: width * factor, height: height * factor };
}
