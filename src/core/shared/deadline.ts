import { systemClock } from "@/platform/clock";

/** How long pages and forms wait for the server, unless they say otherwise. */
export const PATIENCE_MS = 30_000;
/** For a message or post, whose pictures take their time on a slow line, and for what the server speaks. */
export const MESSAGE_PATIENCE_MS = 65_000;
/** For what carries files. */
export const LONG_PATIENCE_MS = 120_000;

interface Ending {
  /** Aborted once whoever waits has left. */
  left?: AbortSignal;
  /** What it fails with then, and at the end of its time. */
  failure?: Error;
}

/**
 * Fails once a job takes too long or whoever waits has left: on a connection that died without a word the phone itself
 * would wait for ever. The job's signal ends with it.
 */
export async function withDeadline<Result>(
  milliseconds: number,
  job: (signal: AbortSignal) => Promise<Result>,
  { left, failure = new Error("out of time") }: Ending = {},
): Promise<Result> {
  const ending = new AbortController();
  const end = () => ending.abort();
  const ended = new Promise<never>((_, reject) => {
    ending.signal.addEventListener("abort", () => reject(failure));
  });
  const timer = systemClock.setTimeout(end, milliseconds);
  left?.addEventListener("abort", end);
  if (left?.aborted) end();
  try {
    return await Promise.race([ended, job(ending.signal)]);
  } finally {
    systemClock.clearTimeout(timer);
    left?.removeEventListener("abort", end);
    end();
  }
}
