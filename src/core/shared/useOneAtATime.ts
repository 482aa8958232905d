import { useCallback, useRef, useState } from "react";

/** Whether a job runs, and the way to run one. While it does, others are left out: a double tap starts one. */
export function useOneAtATime() {
  const [isRunning, setRunning] = useState(false);
  // A second tap comes before the first has been drawn.
  const running = useRef(false);
  const run = useCallback(async (job: () => Promise<void>): Promise<void> => {
    if (running.current) return;
    running.current = true;
    setRunning(true);
    try {
      await job();
    } finally {
      running.current = false;
      setRunning(false);
    }
  }, []);
  return [isRunning, run] as const;
}
