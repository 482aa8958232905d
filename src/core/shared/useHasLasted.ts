import { useEffect, useState } from "react";
import { systemClock } from "@/platform/clock";

/**
 * The longest time between the two taps of a double tap. A view that the first tap opens ignores touches for this long,
 * so that it doesn't react to the second tap.
 */
export const DOUBLE_TAP_MS = 400;

/** Data on the device is loaded faster than this: an earlier loading indicator would only flash. */
export const QUIET_MS = 200;

/** Whether the component has been mounted for this long. */
export function useHasLasted(milliseconds: number): boolean {
  const [hasLasted, setLasted] = useState(false);
  useEffect(() => {
    const timer = systemClock.setTimeout(() => setLasted(true), milliseconds);
    return () => systemClock.clearTimeout(timer);
  }, [milliseconds]);
  return hasLasted;
}
