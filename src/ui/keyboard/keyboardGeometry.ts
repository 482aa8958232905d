// Runs on the UI thread, in step with the keyboard. Lengths are layout points, y grows downwards.

export type Frame = { x: number; y: number; width: number; height: number };

/** The clearance that a focused input keeps above the keyboard. */
const KEYBOARD_OCCLUSION_MARGIN = 8;

/**
 * The frame to remember as the root's own, without a keyboard; null keeps the current one. It only gets lower if the
 * window did: otherwise a lower layout means that the keyboard is still closing.
 */
export function resolveKeyboardClosedFrame(
  currentFrame: Frame,
  nextLayout: Frame,
  windowHeight: number,
  keyboardClosed: boolean,
): Frame | null {
  "worklet";
  const height = Math.min(nextLayout.height, windowHeight);
  const windowShrank = windowHeight < currentFrame.height;
  if (!keyboardClosed || height <= 0 || (height < currentFrame.height && !windowShrank)) return null;
  return { ...nextLayout, height };
}

type MeasuredInput = { target: number; layout: { absoluteY: number; height: number } };

/** How far the focused input reaches below the keyboard's upper edge; null when that can't be told. */
export function resolveKeyboardOcclusion(
  focusedInput: MeasuredInput | null | undefined,
  keyboardTop: number,
  margin: number = KEYBOARD_OCCLUSION_MARGIN,
): number | null {
  "worklet";
  const { target, layout } = focusedInput ?? {};
  if (typeof target !== "number" || target < 0 || !layout || !Number.isFinite(keyboardTop)) return null;
  const { absoluteY, height } = layout;
  if (!Number.isFinite(absoluteY) || !Number.isFinite(height) || height < 0) return null;
  return Math.max(0, absoluteY + height - keyboardTop + margin);
}

/** By how much a root that is still laid out too high must be shortened to free the focused input. */
export function resolveKeyboardRootShift(
  observedHeight: number,
  measuredHeight: number,
  expectedHeight: number,
  inputOverlap: number,
  inputInsideRoot: boolean,
  tolerance: number,
): number {
  "worklet";
  const isCovered = inputInsideRoot && inputOverlap > 0;
  const isTooHigh = observedHeight > expectedHeight + tolerance;
  const isAtRest = Math.abs(measuredHeight - observedHeight) <= tolerance;
  return isCovered && isTooHigh && isAtRest ? observedHeight - expectedHeight : 0;
}
