/** A fling this fast decides alone, in pixels a second. */
const FLING = 600;
/** Of the drawer's width: a drag this far goes on by itself. */
const THRESHOLD = 0.25;

/** Whether the drawer ends up open when the finger lifts. `shown` is the visible share of its width. */
export function opensOnRelease(wasOpen: boolean, shown: number, velocity: number): boolean {
  "worklet";
  if (Math.abs(velocity) >= FLING) return velocity > 0;
  return shown > (wasOpen ? 1 - THRESHOLD : THRESHOLD);
}
