/*
 * Simulates a clock whose time moves only when advance is called. Timeouts, intervals and frames
 * are jobs in one map that differ in their delay and in whether they repeat. As advance looks for
 * the earliest due job anew after each run, jobs added or cleared by a running job are taken into
 * account.
 */
import type { Clock, Timer } from "./clock";

const FRAME = 16;

type FakeClock = Clock & {
  /** Moves the time forward, runs the timers that fall due in their order, and lets promises settle in between. */
  advance(milliseconds: number): Promise<void>;
};

type Job = { id: number; at: number; run: (time: number) => void; every?: number };

// Saved before a test can replace the global timers.
const nextTurn = globalThis.setImmediate;

export function createFakeClock(start = 0): FakeClock {
  let now = start;
  let lastId = 0;
  const jobs = new Map<number, Job>();

  const add = (delay: number, run: Job["run"], every?: number) => {
    const id = ++lastId;
    jobs.set(id, { id, at: now + Math.max(0, delay), run, every });
    return id;
  };
  const remove = (timer: Timer | undefined) => void jobs.delete(timer as number);
  const settle = () => new Promise<void>((resolve) => nextTurn(resolve));
  // Jobs due at the same moment run in the order they were added, which their ids tell.
  const firstDue = (until: number) =>
    [...jobs.values()].filter((job) => job.at <= until).sort((a, b) => a.at - b.at || a.id - b.id)[0];

  return {
    now: () => now,
    setTimeout: (job, milliseconds) => add(milliseconds, job),
    clearTimeout: remove,
    // An interval of 0 becomes 1; otherwise advance would run it at the same moment without end.
    setInterval: (job, milliseconds) => add(milliseconds, job, Math.max(1, milliseconds)),
    clearInterval: remove,
    // Frames fall on multiples of 16: at 20 the delay is 16 - 4 = 12, so the job runs at 32.
    requestFrame: (job) => add(FRAME - (now % FRAME), job),
    cancelFrame: remove,
    async advance(milliseconds) {
      const until = now + milliseconds;
      await settle();
      for (let job = firstDue(until); job; job = firstDue(until)) {
        now = job.at;
        if (job.every) job.at += job.every;
        else jobs.delete(job.id);
        job.run(now);
        await settle();
      }
      now = until;
    },
  };
}
