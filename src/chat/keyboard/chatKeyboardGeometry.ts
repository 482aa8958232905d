export type ChatKeyboardGeometry = {
  /** The band at the bottom of the layout that the composer and what lies below it cover. */
  bottomInset: number;
  /** What of that band lies below the composer. */
  extraInset: number;
  /** How far the block is pushed down within the layer that rides on the keyboard. */
  panelTranslation: number;
};

/** How far the keyboard lifts the layer: the part of it that the layout's own distance from the window's edge doesn't cover. */
export function keyboardLift(keyboardOffset: number, progress: number, bottomOffset: number): number {
  "worklet";
  return -keyboardOffset - bottomOffset * progress;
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
  const panelTranslation = Math.max(0, Math.min(panelHeight, lift));
  const extraInset = lift + panelHeight - panelTranslation;
  return {
    bottomInset: Math.max(0, composerHeight + extraInset),
    extraInset: Math.max(0, extraInset),
    panelTranslation,
  };
}
