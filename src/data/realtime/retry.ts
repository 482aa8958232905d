import { systemClock, type Timer } from "@/platform/clock";

const FIRST_WAIT_MS = 2_000;

/**
 * Runs a job after a wait, and again until it succeeds. Each wait is longer than the last, even after a success, until
 * `reset` is called. `later` does nothing while a run is scheduled or under way.
 */
export function createRetry(job: () => Promise<void>, longestWaitMs = 5 * 60_000) {
  let timer: Timer | undefined;
  let wait = FIRST_WAIT_MS;

  function later(): void {
    if (timer !== undefined) return;
    timer = systemClock.setTimeout(async () => {
      const mine = timer;
      try {
        await job();
        if (timer === mine) timer = undefined;
      } catch {
        if (timer !== mine) return;
        timer = undefined;
        later();
      }
    }, wait);
    wait = Math.min(wait * 2, longestWaitMs);
  }

  return {
    later,
    /** Called when nothing is left to do, or when a new connection starts. */
    reset(): void {
      systemClock.clearTimeout(timer);
      timer = undefined;
      wait = FIRST_WAIT_MS;
    },
  };
}
