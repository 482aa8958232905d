import { useEffect, useState } from "react";
import { systemClock } from "@/platform/clock";

/** The most time between the taps of a double tap. What the first one brings must not take the second for its own. */
export const DOUBLE_TAP_MS = 400;

/** What the device holds is there sooner than this: a sign that it loads would only flash. */
export const QUIET_MS = 200;

/** Whether the component has been there for so long. */
export function useHasLasted(milliseconds: number): boolean {
  const [hasLasted, setLasted] = useState(false);
  useEffect(() => {
    const timer = systemClock.setTimeout(() => setLasted(true), milliseconds);
    return () => systemClock.clearTimeout(timer);
  }, [milliseconds]);
  return hasLasted;
}
