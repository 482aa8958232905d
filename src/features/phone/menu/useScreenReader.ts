import { useEffect, useState } from "react";
import { AccessibilityInfo } from "react-native";

/** Whether a screen reader is on; until the system has answered it counts as on. */
export function useScreenReader(): boolean {
  const [isOn, setOn] = useState<boolean>();
  useEffect(() => {
    // A change is newer than an answer that comes after it.
    void AccessibilityInfo.isScreenReaderEnabled().then((answer) => setOn((changed) => changed ?? answer));
    // The browser has no such event and gives nothing to end.
    const subscription = AccessibilityInfo.addEventListener("screenReaderChanged", setOn) as
      ReturnType<typeof AccessibilityInfo.addEventListener> | undefined;
    return () => subscription?.remove();
  }, []);
  return isOn ?? true;
}
