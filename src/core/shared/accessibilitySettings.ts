import { useEffect } from "react";
import { AccessibilityInfo } from "react-native";
import { create } from "zustand";

/** Returns a hook for a setting of the system. The setting counts as on until the system has answered. */
function accessibilitySetting(
  ask: "isScreenReaderEnabled" | "isReduceMotionEnabled",
  event: "screenReaderChanged" | "reduceMotionChanged",
): () => boolean {
  const useSetting = create<{ isOn?: boolean }>(() => ({}));
  let isFollowed = false;
  function follow() {
    if (isFollowed) return;
    isFollowed = true;
    // A change that was reported before this answer is newer than the answer.
    void AccessibilityInfo[ask]().then((answer) => useSetting.setState(({ isOn = answer }) => ({ isOn })));
    AccessibilityInfo.addEventListener(event, (isOn) => useSetting.setState({ isOn }));
  }
  return function useAccessibilitySetting() {
    useEffect(follow, []);
    return useSetting(({ isOn = true }) => isOn);
  };
}

export const useScreenReader = accessibilitySetting("isScreenReaderEnabled", "screenReaderChanged");
export const useReducedMotion = accessibilitySetting("isReduceMotionEnabled", "reduceMotionChanged");
