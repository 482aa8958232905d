export interface StudioLogEntry {
  /** Epoch milliseconds. */
  at: number;
  /** Such as "preview.queued" or "connection.closed". */
  stage: string;
  level: "info" | "error";
  durationMs?: number;
  error?: unknown;
  [field: string]: unknown;
}

const listeners = new Set<(entry: StudioLogEntry) => void>();

/** Tells the console and every subscriber what the skin compiler, the skin runtime and the studio do. */
export function logStudio(stage: string, fields: Record<string, unknown> = {}): void {
  const entry: StudioLogEntry = { at: Date.now(), stage, level: fields.error ? "error" : "info", ...fields };
  console.info("[LoomUI]", entry);
  for (const listener of [...listeners]) {
    try {
      listener(entry);
    } catch {
      // A failing subscriber must not stop the work that is logged, nor the other subscribers.
    }
  }
}

export function subscribeStudioLogs(listener: (entry: StudioLogEntry) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
