import { useEffect, useState } from "react";
import { AccessibilityInfo } from "react-native";

/** Follows a setting of the system. The setting counts as on until the system has answered. */
function useAccessibilitySetting(
  ask: "isScreenReaderEnabled" | "isReduceMotionEnabled",
  event: "screenReaderChanged" | "reduceMotionChanged",
): boolean {
  const [isOn, setOn] = useState<boolean>();
  useEffect(() => {
    // A change that was reported before this answer is newer than the answer.
    void AccessibilityInfo[ask]().then((answer) => setOn((changed) => changed ?? answer));
    // In browsers without such an event there is no subscription to remove.
    const subscription = AccessibilityInfo.addEventListener(event, (next) => setOn(next)) as
      ReturnType<typeof AccessibilityInfo.addEventListener> | undefined;
    return () => subscription?.remove();
  }, [ask, event]);
  return isOn ?? true;
}

export const useScreenReader = () => useAccessibilitySetting("isScreenReaderEnabled", "screenReaderChanged");
export const useReducedMotion = () => useAccessibilitySetting("isReduceMotionEnabled", "reduceMotionChanged");
