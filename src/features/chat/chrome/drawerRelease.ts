/** In pixels a second. From this speed on, the direction of the fling alone decides. */
const FLING = 600;
/** Share of the drawer's width. After a longer drag the drawer continues by itself. */
const THRESHOLD = 0.25;

/** Whether the drawer ends up open when the finger lifts. `shown` is the visible share of its width. */
export function opensOnRelease(wasOpen: boolean, shown: number, velocity: number): boolean {
  "worklet";
  if (Math.abs(velocity) >= FLING) return velocity > 0;
  return shown > (wasOpen ? 1 - THRESHOLD : THRESHOLD);
}
