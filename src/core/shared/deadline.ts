import { systemClock } from "@/platform/clock";

/**
 * Ends a job's signal after a while, or when whoever waits has left. On a connection that died without a word the phone
 * itself would wait for ever.
 */
export async function withDeadline<Result>(
  milliseconds: number,
  left: AbortSignal,
  job: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const ending = new AbortController();
  const end = () => ending.abort();
  const timer = systemClock.setTimeout(end, milliseconds);
  left.addEventListener("abort", end);
  if (left.aborted) end();
  try {
    return await job(ending.signal);
  } finally {
    systemClock.clearTimeout(timer);
    left.removeEventListener("abort", end);
  }
}
