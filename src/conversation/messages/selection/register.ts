import type { GestureResponderEvent } from "react-native";

type Dismiss = () => void;

/** At most one text of the whole app is being selected; its dismiss function names it. */
let active: Dismiss | undefined;
/** The touch that began inside that text. The root sees the same touch last and must leave the selection open. */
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

/** Belongs on the root view, where every touch arrives after the views below have had it. */
export function onMessageSelectionTouchStart(event: GestureResponderEvent): void {
  const isInside = touchInside === event.nativeEvent;
  touchInside = undefined;
  if (!isInside) active?.();
}
