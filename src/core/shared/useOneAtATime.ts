import { useCallback, useRef, useState } from "react";

/**
 * Whether a job runs, and the way to run one. While it does, others are left out, and give undefined: a double tap starts
 * one.
 */
export function useOneAtATime() {
  const [isRunning, setRunning] = useState(false);
  // A second tap comes before the first has been drawn.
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
