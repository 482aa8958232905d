import { appState } from "@/platform/appState";
import { systemClock, type Clock, type Timer } from "@/platform/clock";
import { files } from "@/platform/files";
import { keyValue } from "@/platform/keyValue";
import { parseJson } from "../shared/json";
import { FileLogWriter, LOG_BATCH_BYTES, type LogFileStorage } from "./fileLogWriter";
import type { SessionLogCapture } from "./sessionLogs";

const FLUSH_DELAY_MS = 2000;
const RETRY_DELAY_MS = 30_000;
const POSITION_KEY = "ostrel.diagnosticTextLogPosition";
const DAY_FILE = /^(\d{4}-\d{2}-\d{2})\.log(?:\.enc)?$/;

type Job<Result> = (uri: string) => Promise<Result>;

// Kept on `globalThis`: reloaded code would otherwise start a second writer for the same files.
const registry = globalThis as Record<symbol, unknown>;
const INSTALLED = Symbol.for("ostrel.fileLogsInstalled");
const EXPORT = Symbol.for("ostrel.fileLogsExport");

const folder = () => files.join(files.documents, "diagnostics");
const dayFile = (date: string) => files.join(folder(), `${date}.log`);

const storage: LogFileStorage = {
  async dates() {
    const names = await files.list(folder());
    return names.flatMap((name) => DAY_FILE.exec(name)?.[1] ?? []);
  },
  async remove(date) {
    await files.delete(dayFile(date));
    // Left behind by earlier versions of the app.
    await files.delete(files.join(folder(), `${date}.log.enc`));
  },
  async open(date) {
    const file = await files.open(dayFile(date));
    return { size: await file.size(), write: file.write, close: file.close };
  },
  loadPosition: async () => parseJson(await keyValue.get(POSITION_KEY)),
  savePosition: (position) => keyValue.set(POSITION_KEY, JSON.stringify(position)),
};

/** Flushes soon after a record, at once for errors and full batches, and rests for a while after a failure. */
function createFlushSchedule(writer: FileLogWriter, clock: Clock) {
  let timer: Timer | undefined;
  let flushing = false;
  let restingUntil = 0;

  function schedule(delay: number): void {
    if (flushing || (timer !== undefined && delay > 0)) return;
    clock.clearTimeout(timer);
    // Never longer than one rest: otherwise a device clock that was set back would prolong it.
    const rest = Math.min(restingUntil - clock.now(), RETRY_DELAY_MS);
    timer = clock.setTimeout(() => void flush(), Math.max(delay, rest));
  }

  async function flush(): Promise<void> {
    if (flushing) return;
    clock.clearTimeout(timer);
    timer = undefined;
    flushing = true;
    try {
      await writer.flush();
      restingUntil = 0;
    } catch {
      restingUntil = clock.now() + RETRY_DELAY_MS;
      writer.maintain();
    }
    flushing = false;
    if (writer.pendingBytes > 0) schedule(FLUSH_DELAY_MS);
  }

  return { schedule, flush };
}

function start(capture: SessionLogCapture, clock: Clock): void {
  const writer = new FileLogWriter(storage, undefined, clock);
  const { schedule, flush } = createFlushSchedule(writer, clock);

  registry[EXPORT] = async <Result>(date: string, job: Job<Result>): Promise<Result> => {
    if (!/^\d{4}-\d{2}-\d{2}$/.test(date)) throw new Error("log_export_invalid_date");
    try {
      return await writer.withPausedWrites(async () => {
        const info = await files.info(dayFile(date));
        if (!info?.size) throw new Error("log_export_no_today");
        return job(dayFile(date));
      });
    } finally {
      if (writer.pendingBytes > 0) schedule(0);
    }
  };

  capture.setFileSink((record) => {
    writer.enqueue(record);
    const isUrgent = record.level === "error" || writer.pendingBytes >= LOG_BATCH_BYTES;
    schedule(isUrgent ? 0 : FLUSH_DELAY_MS);
  });
  appState.subscribe((active) => {
    if (active) writer.maintain();
    void flush();
  });
  // The first write waits, so that it doesn't slow down the app's start.
  schedule(FLUSH_DELAY_MS);
}

/** Writes what the session log captures into daily files, for as long as the process lives. */
export function installFileLogs(capture: SessionLogCapture, clock: Clock = systemClock): void {
  if (registry[INSTALLED]) return;
  registry[INSTALLED] = true;
  const attempt = () => {
    try {
      start(capture, clock);
    } catch {
      clock.setTimeout(attempt, RETRY_DELAY_MS);
    }
  };
  attempt();
}

/** Calls the job with the path of a day's log, after writing all records captured so far. Writing pauses meanwhile. */
export async function copyDiagnosticLog<Result>(date: string, job: Job<Result>): Promise<Result> {
  const exportLog = registry[EXPORT] as ((date: string, job: Job<Result>) => Promise<Result>) | undefined;
  if (!exportLog) throw new Error("log_export_not_ready");
  return exportLog(date, job);
}
