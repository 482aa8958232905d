import { useCallback, useSyncExternalStore } from "react";
import { systemClock } from "@/platform/clock";

/**
 * Counts down to a moment (epoch milliseconds), in seconds or in longer steps; 0 once it has passed. The clock is read
 * at every draw, never remembered, so that the count is right after a change of the moment and after the app slept.
 */
export function useCountdown(moment: number, step = 1000): number {
  const tickUntilThen = useCallback(
    (tick: () => void) => {
      if (systemClock.now() >= moment) return () => undefined;
      const timer = systemClock.setInterval(() => {
        tick();
        if (systemClock.now() >= moment) systemClock.clearInterval(timer);
      }, step);
      return () => systemClock.clearInterval(timer);
    },
    [moment, step],
  );
  return useSyncExternalStore(tickUntilThen, () => Math.max(0, Math.ceil((moment - systemClock.now()) / step)));
}
