import { useRouter, type Href } from "expo-router";
import { useRef } from "react";
import { DOUBLE_TAP_MS } from "@/core/shared/useHasLasted";
import { systemClock } from "@/platform/clock";

/** Goes back one screen, or to `home` where a link opened the page first. */
export function useGoBack(home: Href): () => void {
  const router = useRouter();
  const wentAt = useRef(-Infinity);
  return () => {
    // On a busy device, the second tap of a double tap still reaches the page that is closing. It must not close the
    // next page as well.
    if (systemClock.now() - wentAt.current < DOUBLE_TAP_MS) return;
    wentAt.current = systemClock.now();
    if (router.canGoBack()) router.back();
    else router.replace(home);
  };
}
