import type { GestureResponderEvent } from "react-native";

type Dismiss = () => void;

/** The app has at most one text selection. It is identified by the function that dismisses it. */
let active: Dismiss | undefined;
/**
 * The touch event that began inside the selected text. The root view receives the same event last, and must then keep
 * the selection.
 */
let touchInside: unknown;

export function beginMessageSelection(dismiss: Dismiss): void {
  active?.();
  active = dismiss;
}

export function releaseMessageSelection(dismiss: Dismiss): void {
  if (active !== dismiss) return;
  active = undefined;
  touchInside = undefined;
}

export function protectMessageSelectionTouch(dismiss: Dismiss, event: GestureResponderEvent): void {
  if (active === dismiss) touchInside = event.nativeEvent;
}

/** Attach it to the root view, which receives every touch after the views inside. */
export function onMessageSelectionTouchStart(event: GestureResponderEvent): void {
  const isInside = touchInside === event.nativeEvent;
  touchInside = undefined;
  if (!isInside) active?.();
}
