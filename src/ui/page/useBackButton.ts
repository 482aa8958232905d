import { useEffect, useRef } from "react";
import { takeBackButton } from "@/platform/backButton";
import { useScreenFocused } from "@/slots/seam/screenFocus";

/**
 * While `active`, the system's back button calls `onBack` instead of leaving the screen. If there are several, the one
 * that became active last is called.
 */
export function useBackButton(onBack: () => void, active = true): void {
  const listening = useScreenFocused() && active;
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => (listening ? takeBackButton(() => latest.current()) : undefined), [listening]);
}
