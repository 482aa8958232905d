import { coverScale, scaled, usableFocal, usableZoom, type Placement, type Size } from "@/ui/media/placement";

type Touch = { pageX: number; pageY: number };

/** How the fingers held the image when they came down. */
export type Grip = { placement: Placement; touches: number; x: number; y: number; distance: number };

function spread(touches: readonly Touch[]) {
  const [first, second] = touches;
  const centre = (read: (touch: Touch) => number) =>
    touches.reduce((sum, touch) => sum + read(touch), 0) / Math.max(1, touches.length);
  return {
    x: centre(({ pageX }) => pageX),
    y: centre(({ pageY }) => pageY),
    distance: first && second ? Math.hypot(first.pageX - second.pageX, first.pageY - second.pageY) : 0,
  };
}

/** Taken anew whenever a finger comes or goes, so that the image doesn't jump. */
export const gripImage = (placement: Placement, touches: readonly Touch[]): Grip => ({
  placement,
  touches: touches.length,
  ...spread(touches),
});

/** The image follows the fingers one to one, as far as there is more of it to show. */
export function moveImage({ placement, ...grip }: Grip, touches: readonly Touch[], image: Size, box: Size): Placement {
  const now = spread(touches);
  const zoom = grip.distance > 0 ? usableZoom((placement.zoom * now.distance) / grip.distance) : placement.zoom;
  const size = scaled(image, coverScale(image, box) * zoom);
  const follow = (focal: number, movement: number, overflow: number) =>
    // Sizes are fractions: a smaller overflow comes only from rounding.
    overflow > 0.01 ? usableFocal(focal - movement / overflow) : focal;
  return {
    zoom,
    focalX: follow(placement.focalX, now.x - grip.x, size.width - box.width),
    focalY: follow(placement.focalY, now.y - grip.y, size.height - box.height),
  };
}
