import { maskSecrets } from "./secrets";

export interface SessionLogRecord {
  /** Epoch milliseconds; decides the day file. */
  recordedAt: number;
  /** UTF-8 text, line end included. */
  content: Uint8Array;
  level: "debug" | "info" | "warn" | "error";
}

interface SessionLogSnapshot {
  content: string;
  sessionStartedAt: number;
  capturedAt: number;
  /** Older text had to be left out. */
  truncated: boolean;
}

export interface SessionLogCapture {
  /** Passes every record to the sink from now on, beginning with those captured before there was a sink. */
  setFileSink(sink: (record: SessionLogRecord) => void): void;
  snapshot(): SessionLogSnapshot;
}

const SESSION_MAX_BYTES = 512 * 1024;
const MESSAGE_MAX_LENGTH = 16 * 1024;
const LEVELS = { debug: "debug", log: "info", info: "info", warn: "warn", error: "error" } as const;

function jsonValue(_key: string, value: unknown): unknown {
  if (value instanceof Error) return String(value);
  if (ArrayBuffer.isView(value)) return `[${value.byteLength} bytes]`;
  return typeof value === "bigint" ? String(value) : value;
}

function describe(value: unknown): string {
  if (typeof value === "string") return value;
  if (value instanceof Error) return value.stack ?? String(value);
  try {
    return JSON.stringify(value, jsonValue) ?? String(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}

function captureConsole(): SessionLogCapture {
  const sessionStartedAt = Date.now();
  const encoder = new TextEncoder();
  let records: SessionLogRecord[] = [];
  let keptBytes = 0;
  let truncated = false;
  let unsent = 0;
  let sink: ((record: SessionLogRecord) => void) | undefined;

  function keep(record: SessionLogRecord): void {
    records.push(record);
    keptBytes += record.content.length;
    if (keptBytes <= SESSION_MAX_BYTES) return;
    // Drops half of the records at once: dropping them one by one would copy the list each time.
    truncated = true;
    records = records.slice(Math.ceil(records.length / 2));
    keptBytes = records.reduce((sum, { content }) => sum + content.length, 0);
  }

  function capture(level: SessionLogRecord["level"], values: unknown[]): void {
    const recordedAt = Date.now();
    const message = maskSecrets(values.map(describe).join(" ").slice(0, MESSAGE_MAX_LENGTH));
    const content = encoder.encode(`${new Date(recordedAt).toISOString()} [${level}] ${message}\n`);
    const record = { recordedAt, content, level };
    keep(record);
    if (sink) sink(record);
    else unsent++;
  }

  for (const [method, level] of Object.entries(LEVELS) as [keyof typeof LEVELS, SessionLogRecord["level"]][]) {
    const print = console[method].bind(console);
    console[method] = (...values: unknown[]) => {
      print(...values);
      try {
        capture(level, values);
      } catch {
        // A value that can't be described must not fail the code that logs it.
      }
    };
  }

  return {
    setFileSink(next) {
      sink = next;
      records.slice(Math.max(0, records.length - unsent)).forEach(next);
      unsent = 0;
    },
    snapshot() {
      const decoder = new TextDecoder();
      const content = records.map((record) => decoder.decode(record.content)).join("");
      return { content, sessionStartedAt, capturedAt: Date.now(), truncated };
    },
  };
}

let installed: SessionLogCapture | undefined;

export function installSessionLogs(): SessionLogCapture {
  return (installed ??= captureConsole());
}
