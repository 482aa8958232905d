import { useScreenFocused } from "@/slots/seam/screenFocus";
import { useAppActive } from "./useAppActive";

/** Whether the user has this page before them: it is on top, and the app in the foreground. */
export function useInFront(): boolean {
  const isOnTop = useScreenFocused();
  const isActive = useAppActive();
  return isOnTop && isActive;
}
