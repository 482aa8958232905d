import { useEffect, useRef } from "react";
import { takeBackButton } from "@/platform/backButton";
import { useScreenFocused } from "@/slots/seam/screenFocus";

/** While `active`, the system's back button does this in place of leaving the screen. What opened last comes first. */
export function useBackButton(onBack: () => void, active = true): void {
  const listening = useScreenFocused() && active;
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => (listening ? takeBackButton(() => latest.current()) : undefined), [listening]);
}
