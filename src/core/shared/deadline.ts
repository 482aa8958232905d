import { systemClock } from "@/platform/clock";

/** How long pages and forms wait for the server, unless they say otherwise. */
export const PATIENCE_MS = 30_000;
/** For messages and posts, whose pictures take long on a slow connection, and for speech that the server generates. */
export const MESSAGE_PATIENCE_MS = 65_000;
/** For calls that carry files. */
export const LONG_PATIENCE_MS = 120_000;

interface Ending {
  /** Aborted when the caller no longer waits for the result. */
  left?: AbortSignal;
  /** The error when the caller has left or the time is over. */
  failure?: Error;
}

/**
 * Fails when a job takes too long or the caller has left. The phone itself has no such limit: on a silently broken
 * connection a call would wait for ever. The job's signal is aborted in any case, also after success.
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
