import { subscribeStudioLogs, type StudioLogEntry } from "@/core/logs/studioLogs";
import { textOf } from "@/core/shared/json";
import { cutCodePoints, textOfFailure } from "@/core/shared/text";
import { systemClock } from "@/platform/clock";
import { serverClient } from "@/session/server/connection";

const KEPT = 1_000;
const BATCH = 100;
const FLUSH_MS = 2_000;
const LONGEST_ERROR = 4_096;

const eventOf = ({ at, stage, level, durationMs, error, ...fields }: StudioLogEntry) => ({
  at: BigInt(Math.round(at)),
  stage,
  level,
  scope: textOf(fields.scope),
  sessionId: textOf(fields.sessionId),
  requestId: textOf(fields.requestId),
  tool: textOf(fields.tool),
  durationMs: BigInt(Math.round(durationMs ?? 0)),
  ...(error !== undefined && error !== "" && { error: cutCodePoints(textOfFailure(error), LONGEST_ERROR) }),
});

/** Sends what the device logs about the studio to the server. Returns the function that stops this. */
export function collectStudioLogs(): () => void {
  let buffer: StudioLogEntry[] = [];
  let isSending = false;
  const ending = new AbortController();
  const stopListening = subscribeStudioLogs((entry) => {
    buffer.push(entry);
    if (buffer.length > KEPT) buffer = buffer.slice(-KEPT);
  });

  async function flush(): Promise<void> {
    if (ending.signal.aborted || isSending || buffer.length === 0) return;
    isSending = true;
    const batch = buffer.splice(0, BATCH);
    try {
      const options = { signal: ending.signal, timeoutMs: 10_000 };
      await serverClient().reportUIStudioLogs({ events: batch.map(eventOf) }, options);
    } catch {
      if (!ending.signal.aborted) buffer = [...batch, ...buffer].slice(-KEPT);
    } finally {
      isSending = false;
    }
  }

  const timer = systemClock.setInterval(() => void flush(), FLUSH_MS);
  return () => {
    systemClock.clearInterval(timer);
    stopListening();
    ending.abort();
    buffer = [];
  };
}
