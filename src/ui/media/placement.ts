export type Size = { width: number; height: number };

/** Android doesn't draw images with many more pixels. */
export const MOST_PIXELS = 20_000_000;

/** Images are decoded at the size they are laid out in; this much more keeps them sharp when the user zooms in. */
export const ZOOM_DETAIL = 2;

export function clamp(value: number, low: number, high: number): number {
  "worklet";
  return Math.min(Math.max(value, low), high);
}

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

/** How a background lies behind a chat. */
export type Placement = {
  /** 0 aligns the left or top edges of image and box, 1 the right or bottom ones. */
  focalX: number;
  focalY: number;
  /** 1 to 4 times the size that just covers the box. */
  zoom: number;
};

export const centred: Placement = { focalX: 0.5, focalY: 0.5, zoom: 1 };

export const usableFocal = (focal: number) => clamp(focal, 0, 1);
export const usableZoom = (zoom: number) => clamp(zoom || 1, 1, 4);

/** Where an image lies in the box that it covers. The same values show the same cut in every box of one shape. */
export function placeImage(
  image: Size,
  box: Size,
  { focalX, focalY, zoom }: Placement,
): Size & { left: number; top: number } {
  const size = scaled(image, coverScale(image, box) * usableZoom(zoom));
  // Without a minus zero, which some platforms' styles don't take.
  const offset = (focal: number, overflow: number) => 0 - usableFocal(focal) * overflow;
  return {
    ...size,
    left: offset(focalX, size.width - box.width),
    top: offset(focalY, size.height - box.height),
  };
}
