import { useEffect, useState } from "react";
import { AccessibilityInfo } from "react-native";

/** Follows a setting of the system; until the system has answered it counts as on. */
function useAccessibilitySetting(
  ask: "isScreenReaderEnabled" | "isReduceMotionEnabled",
  event: "screenReaderChanged" | "reduceMotionChanged",
): boolean {
  const [isOn, setOn] = useState<boolean>();
  useEffect(() => {
    // A change is newer than an answer that comes after it.
    void AccessibilityInfo[ask]().then((answer) => setOn((changed) => changed ?? answer));
    // Not every browser has such an event; then there is nothing to end.
    const subscription = AccessibilityInfo.addEventListener(event, (next) => setOn(next)) as
      ReturnType<typeof AccessibilityInfo.addEventListener> | undefined;
    return () => subscription?.remove();
  }, [ask, event]);
  return isOn ?? true;
}

export const useScreenReader = () => useAccessibilitySetting("isScreenReaderEnabled", "screenReaderChanged");
export const useReducedMotion = () => useAccessibilitySetting("isReduceMotionEnabled", "reduceMotionChanged");
