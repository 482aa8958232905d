type ChatKeyboardGeometry = {
  /** The band at the bottom of the layout that the composer and what lies below it cover. */
  bottomInset: number;
  /** What of that band lies below the composer. */
  extraInset: number;
  /** How far the block is pushed down within the layer that rides on the keyboard. */
  panelTranslation: number;
};

/**
 * How far the keyboard lifts the layer: the part of it that the layout's own distance from the window's edge doesn't cover.
 * A floating keyboard covers nothing and must not pull the composer down behind the system's buttons.
 */
export function keyboardLift(keyboardOffset: number, progress: number, bottomOffset: number): number {
  "worklet";
  return Math.max(0, -keyboardOffset - bottomOffset * progress);
}

/**
 * The keyboard slides over the panel and lifts the composer only by what it is higher than that, so that the composer
 * keeps its place when one takes over from the other.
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
