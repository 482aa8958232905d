import { useLayoutEffect } from "react";
import type { UIRuntime } from "./types";

/** Holds the runtime's interaction lock for the calling component while `active`. */
export function useUIInteractionLock(runtime: UIRuntime, active: boolean): void {
  useLayoutEffect(() => {
    if (!active) return;
    const owner = {};
    runtime.setInteractionLock(owner, true);
    return () => runtime.setInteractionLock(owner, false);
  }, [runtime, active]);
}
