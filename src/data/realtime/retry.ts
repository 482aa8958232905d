import { systemClock, type Timer } from "@/platform/clock";

const FIRST_WAIT_MS = 2_000;

/**
 * Does a job again until it succeeds, ever more rarely: also when it succeeds and is soon asked for anew, until a reset
 * says that the matter is settled. Whoever asks while it waits has asked already.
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
    /** The matter is settled, or a new connection begins anew. */
    reset(): void {
      systemClock.clearTimeout(timer);
      timer = undefined;
      wait = FIRST_WAIT_MS;
    },
  };
}
