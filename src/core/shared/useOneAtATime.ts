import { useCallback, useRef, useState } from "react";

/**
 * Tells whether a job is running, and gives a function that runs one. Further jobs are skipped meanwhile and return
 * undefined, so that a double tap starts only one.
 */
export function useOneAtATime() {
  const [isRunning, setRunning] = useState(false);
  // A ref, because a second tap can come before React has rendered the new state.
  const running = useRef(false);
  const run = useCallback(async <Result>(job: () => Promise<Result>): Promise<Result | undefined> => {
    if (running.current) return undefined;
    running.current = true;
    setRunning(true);
    try {
      return await job();
    } finally {
      running.current = false;
      setRunning(false);
    }
  }, []);
  return [isRunning, run] as const;
}
