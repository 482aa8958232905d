type ChatKeyboardGeometry = {
  /** Height at the bottom of the layout that the composer and everything below it cover. */
  bottomInset: number;
  /** The part of that height that lies below the composer. */
  extraInset: number;
  /** How far composer and panel are shifted down within the layer that moves with the keyboard. */
  panelTranslation: number;
};

/** Whether the keyboard is on its way. `progress` is 0 while it is closed, and 1 while it is open. */
export function isPartlyOpen(progress: number): boolean {
  "worklet";
  return progress > 0 && progress < 1;
}

/**
 * How far the keyboard lifts the layer: its height minus the distance between the layout and the window's lower edge. A
 * floating keyboard covers nothing, so the result is never negative: that would push the composer behind the system's
 * buttons.
 */
export function keyboardLift(keyboardOffset: number, progress: number, bottomOffset: number): number {
  "worklet";
  return Math.max(0, -keyboardOffset - bottomOffset * progress);
}

/**
 * The keyboard slides over the panel and lifts the composer only by the difference in height. So the composer doesn't
 * jump when one replaces the other.
 */
export function chatKeyboardGeometry(
  composerHeight: number,
  panelHeight: number,
  keyboardOffset: number,
  progress: number,
  bottomOffset: number,
): ChatKeyboardGeometry {
  "worklet";
  const lift = keyboardLift(keyboardOffset, progress, bottomOffset);
  const extraInset = Math.max(lift, panelHeight);
  return { bottomInset: composerHeight + extraInset, extraInset, panelTranslation: Math.min(lift, panelHeight) };
}
