import type { ImageArea } from "@/platform/images";
import { clamp, containScale, coverScale, scaled, type Size } from "../media/placement";

/** The edges of a rectangle, from the centre of the stage, where images are moved under a crop frame. */
export type Bounds = { left: number; right: number; top: number; bottom: number };

/** How the image lies on the stage. */
export type ImageView = {
  /** Its drawn size at scale 1. */
  cover: Size;
  scale: number;
  translateX: number;
  translateY: number;
};

/**
 * "square" cuts a square that the image covers, "fit" places the whole image on a coloured square, "free" cuts a
 * rectangle whose edges the user drags.
 */
export type CropMode = "square" | "fit" | "free";

/** What stays the same while the user edits one image. */
export type CropSetup = { mode: CropMode; stage: Size; cover: Size; initialScale: number; initialBounds: Bounds };

const MARGIN = { x: 40, y: 20 };
const EDGE_REACH = 18;
const SMALLEST_SIDE = 32;
/** During a gesture, the image can get a little smaller or larger than allowed. It springs back afterwards. */
const MINIMUM_LIVE_SCALE = 0.7;
export const MAXIMUM_LIVE_SCALE = 10;
export const MAXIMUM_ZOOM = 8;

function centred({ width, height }: Size): Bounds {
  return { left: -width / 2, right: width / 2, top: -height / 2, bottom: height / 2 };
}

export function scaledBounds({ left, right, top, bottom }: Bounds, factor: number): Bounds {
  return { left: left * factor, right: right * factor, top: top * factor, bottom: bottom * factor };
}

export function cropSetup(mode: CropMode, image: Size, stage: Size): CropSetup {
  const room = { width: Math.max(1, stage.width - 2 * MARGIN.x), height: Math.max(1, stage.height - 2 * MARGIN.y) };
  if (mode === "free") {
    const cover = scaled(image, containScale(image, room));
    return { mode, stage, cover, initialScale: 1, initialBounds: centred(cover) };
  }
  const side = Math.min(room.width, room.height);
  const square = { width: side, height: side };
  const cover = scaled(image, coverScale(image, square));
  return {
    mode,
    stage,
    cover,
    initialScale: mode === "fit" ? containScale(cover, square) : 1,
    initialBounds: centred(square),
  };
}

/** Keeps the crop frame covered by the image or, where the whole image may float, the image's centre in the frame. */
export function clampTranslation(
  value: number,
  scaledSize: number,
  axis: "x" | "y",
  { mode }: Pick<CropSetup, "mode">,
  bounds: Bounds,
): number {
  "worklet";
  const [near, far] = axis === "x" ? [bounds.left, bounds.right] : [bounds.top, bounds.bottom];
  if (mode === "fit") return clamp(value, near, far);
  const [low, high] = [far - scaledSize / 2, near + scaledSize / 2];
  // An image smaller than the frame, for as long as a pinch lasts, stays in its middle.
  return low > high ? (low + high) / 2 : clamp(value, low, high);
}

export function lowestZoom({ mode, cover, initialScale }: CropSetup, bounds: Bounds, live: boolean): number {
  "worklet";
  if (mode === "fit") return initialScale * (live ? 0.15 : 0.2);
  if (mode === "square") return live ? MINIMUM_LIVE_SCALE : 1;
  return Math.max(1, (bounds.right - bounds.left) / cover.width, (bounds.bottom - bounds.top) / cover.height);
}

/** -1 for the left or top edge, 1 for the right or bottom one, 0 for none. */
export type GrabbedEdges = { x: -1 | 0 | 1; y: -1 | 0 | 1 };

function grabbedEdge(at: number, near: number, far: number): -1 | 0 | 1 {
  "worklet";
  const [toNear, toFar] = [Math.abs(at - near), Math.abs(at - far)];
  if (Math.min(toNear, toFar) > EDGE_REACH) return 0;
  return toNear < toFar ? -1 : 1;
}

/** The edges that a finger takes hold of; near a corner, two. */
export function grabbedEdges(x: number, y: number, { left, right, top, bottom }: Bounds): GrabbedEdges {
  "worklet";
  const alongside = (at: number, near: number, far: number) => at >= near - EDGE_REACH && at <= far + EDGE_REACH;
  return {
    x: alongside(y, top, bottom) ? grabbedEdge(x, left, right) : 0,
    y: alongside(x, left, right) ? grabbedEdge(y, top, bottom) : 0,
  };
}

/** The crop frame after its grabbed edges moved: inside the image, inside the stage, and never too small. */
export function resizeBounds(
  saved: Bounds,
  grabbed: GrabbedEdges,
  movement: { x: number; y: number },
  { stage }: CropSetup,
  { cover, scale, translateX, translateY }: ImageView,
): Bounds {
  "worklet";
  const resize = (
    [near, far]: [number, number],
    edge: -1 | 0 | 1,
    moved: number,
    image: { centre: number; side: number },
    stageEnd: number,
  ): [number, number] => {
    "worklet";
    const smallest = Math.min(SMALLEST_SIDE, image.side);
    const lowest = Math.max(-stageEnd, image.centre - (image.side * scale) / 2);
    const highest = Math.min(stageEnd, image.centre + (image.side * scale) / 2);
    if (edge === -1) return [Math.max(lowest, Math.min(near + moved, far - smallest)), far];
    if (edge === 1) return [near, Math.min(highest, Math.max(far + moved, near + smallest))];
    return [near, far];
  };
  const horizontal = { centre: translateX, side: cover.width };
  const vertical = { centre: translateY, side: cover.height };
  const [left, right] = resize(
    [saved.left, saved.right],
    grabbed.x,
    movement.x,
    horizontal,
    stage.width / 2 - MARGIN.x,
  );
  const [top, bottom] = resize([saved.top, saved.bottom], grabbed.y, movement.y, vertical, stage.height / 2 - MARGIN.y);
  return { left, right, top, bottom };
}

/**
 * The part of the bitmap, in its pixels, that lies under a rectangle on the stage. Every crop is computed from this.
 */
function areaUnder(bounds: Bounds, { cover, scale, translateX, translateY }: ImageView, bitmap: Size): ImageArea {
  const pixelsX = bitmap.width / (cover.width * scale);
  const pixelsY = bitmap.height / (cover.height * scale);
  return {
    x: bitmap.width / 2 + (bounds.left - translateX) * pixelsX,
    y: bitmap.height / 2 + (bounds.top - translateY) * pixelsY,
    width: (bounds.right - bounds.left) * pixelsX,
    height: (bounds.bottom - bounds.top) * pixelsY,
  };
}

/** Whole pixels; a frame around the whole image gives exactly the bitmap. */
export function resolveStickerCrop(view: ImageView, bounds: Bounds, bitmap: Size): ImageArea {
  const area = areaUnder(bounds, view, bitmap);
  const x = clamp(Math.round(area.x), 0, bitmap.width - 1);
  const y = clamp(Math.round(area.y), 0, bitmap.height - 1);
  return {
    x,
    y,
    width: clamp(Math.round(area.x + area.width), x + 1, bitmap.width) - x,
    height: clamp(Math.round(area.y + area.height), y + 1, bitmap.height) - y,
  };
}

export function resolveAvatarCrop(view: ImageView, bounds: Bounds, bitmap: Size): ImageArea {
  const area = areaUnder(bounds, view, bitmap);
  const side = clamp(Math.round(Math.min(area.width, area.height)), 1, Math.min(bitmap.width, bitmap.height));
  return {
    x: clamp(Math.round(area.x), 0, bitmap.width - side),
    y: clamp(Math.round(area.y), 0, bitmap.height - side),
    width: side,
    height: side,
  };
}

/** Where the whole image lies in the output square, whose side is 1. */
export function resolveAvatarPlacement(view: ImageView, bounds: Bounds, bitmap: Size): ImageArea {
  const area = areaUnder(bounds, view, bitmap);
  return {
    x: -area.x / area.width,
    y: -area.y / area.height,
    width: bitmap.width / area.width,
    height: bitmap.height / area.height,
  };
}
