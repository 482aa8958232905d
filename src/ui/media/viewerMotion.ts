import { clamp, containScale, scaled, ZOOM_DETAIL, type Size } from "./placement";

const MAX_ZOOM = 4;

/** A long screenshot is only a stripe in the window: it can be zoomed until it is as wide as that. */
export const largestZoom = (image: Size, window: Size): number =>
  Math.max(MAX_ZOOM, window.width / (image.width * containScale(image, window)));

/** An image that fills only a part of the window can be drawn in more detail with the same memory. */
export function zoomDetail(image: Size, window: Size): number {
  const { width, height } = scaled(image, containScale(image, window));
  const spare = Math.sqrt((window.width * window.height) / (width * height));
  return Math.min(ZOOM_DETAIL * spare, largestZoom(image, window));
}

export function zoomWithin(scale: number, largest: number): number {
  "worklet";
  return clamp(scale, 1, largest);
}

/** The pager's position after a sideways drag, in pages. */
export function pageAfterDrag(start: number, translationX: number, width: number, count: number): number {
  "worklet";
  return clamp(start - translationX / width, 0, count - 1);
}

/** The page that a release settles on: a short flick turns the page too. */
export function pageAfterRelease(page: number, velocityX: number, width: number, count: number): number {
  "worklet";
  return clamp(Math.round(page - (velocityX / width) * 0.12), 0, count - 1);
}

/** How far a drag pulls the image down; sideways and upward drags leave it where it is. */
export function pullAfterDrag(translation: { x: number; y: number }): number {
  "worklet";
  return translation.y > Math.abs(translation.x) ? translation.y : 0;
}

export function closesOnRelease(pull: number, velocityY: number, window: Size): boolean {
  "worklet";
  return pull > 0 && (pull >= Math.min(0.18 * window.height, 160) || velocityY >= 900);
}
