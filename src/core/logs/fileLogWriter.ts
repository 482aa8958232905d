import { systemClock, type Clock } from "@/platform/clock";
import type { SessionLogRecord } from "./sessionLogs";

/** A day file never grows beyond this: writing starts again at its beginning. */
export const LOG_FILE_MAX_BYTES = 100_000_000;
const LOG_QUEUE_MAX_BYTES = 1_048_576;
export const LOG_BATCH_BYTES = 32_768;

const BATCH_MAX_MS = 4;
const KEPT_DATES = 7;

/** Where the next write begins. */
export type LogPosition = { date: string; offset: number };

interface LogFileHandle {
  /** Size at the time of opening. */
  readonly size: number;
  write(offset: number, bytes: Uint8Array): Promise<void>;
  close(): Promise<void>;
}

export interface LogFileStorage {
  dates(): Promise<string[]>;
  remove(date: string): Promise<void>;
  open(date: string): Promise<LogFileHandle>;
  loadPosition(): Promise<unknown>;
  savePosition(position: LogPosition): Promise<void>;
}

/** The calendar day in the device's time zone, as YYYY-MM-DD. */
export function logDate(time: number): string {
  const day = new Date(time);
  const padded = (value: number, length: number) => String(value).padStart(length, "0");
  return [padded(day.getFullYear(), 4), padded(day.getMonth() + 1, 2), padded(day.getDate(), 2)].join("-");
}

function isPosition(value: unknown): value is LogPosition {
  const position = value as LogPosition | null | undefined;
  return typeof position?.date === "string" && typeof position.offset === "number";
}

function joined(pieces: Uint8Array[]): Uint8Array {
  const bytes = new Uint8Array(pieces.reduce((sum, piece) => sum + piece.length, 0));
  let offset = 0;
  for (const piece of pieces) {
    bytes.set(piece, offset);
    offset += piece.length;
  }
  return bytes;
}

/** Writes queued records into one file per day. Lost records are counted in the next batch that gets through. */
export class FileLogWriter {
  private queue: SessionLogRecord[] = [];
  private queuedBytes = 0;
  private dropped = 0;
  private running: Promise<unknown> | undefined;
  private position: LogPosition | undefined;
  private file: LogFileHandle | undefined;
  private initialized = false;
  private maintenanceNeeded = true;

  constructor(
    private readonly storage: LogFileStorage,
    private readonly limits = { file: LOG_FILE_MAX_BYTES, queue: LOG_QUEUE_MAX_BYTES },
    private readonly clock: Clock = systemClock,
  ) {}

  get pendingBytes(): number {
    return this.queuedBytes;
  }

  enqueue(record: SessionLogRecord): void {
    const { length } = record.content;
    if (length > this.limits.queue) {
      this.dropped++;
      return;
    }
    while (this.queuedBytes + length > this.limits.queue) {
      this.takeFirst();
      this.dropped++;
    }
    this.queue.push(record);
    this.queuedBytes += length;
  }

  /** Makes the next run delete old files first. */
  maintain(): void {
    this.maintenanceNeeded = true;
  }

  /** Calls during a run wait for that run instead of starting another. */
  async flush(): Promise<void> {
    await (this.running ?? this.occupy(this.drain()));
  }

  /** Runs the job after everything captured so far is written. Nothing is written while the job runs. */
  withPausedWrites<Result>(job: () => Promise<Result>): Promise<Result> {
    const previous = this.running ?? Promise.resolve();
    return this.occupy(previous.then(() => this.drain()).then(job));
  }

  private occupy<Result>(operation: Promise<Result>): Promise<Result> {
    const running = operation.finally(() => {
      if (this.running === running) this.running = undefined;
    });
    this.running = running;
    return running;
  }

  private takeFirst(): SessionLogRecord {
    const record = this.queue.shift()!;
    this.queuedBytes -= record.content.length;
    return record;
  }

  private async drain(): Promise<void> {
    if (!this.initialized) {
      const saved = await this.storage.loadPosition().catch(() => undefined);
      if (isPosition(saved)) this.position = saved;
      this.initialized = true;
    }
    if (this.maintenanceNeeded) await this.retainDates();
    while (this.queue[0]) {
      const date = logDate(this.queue[0].recordedAt);
      if (!(await this.openDate(date))) {
        this.takeFirst();
        this.dropped++;
        continue;
      }
      await this.writeBatch(date);
      if (this.queue.length > 0) await new Promise<void>((resolve) => this.clock.setTimeout(resolve, 0));
    }
  }

  private async writeBatch(date: string): Promise<void> {
    const reported = this.dropped;
    const { pieces, taken } = this.gatherBatch(date, reported);
    try {
      await this.writeWithWrap(pieces);
    } catch (error) {
      this.dropped += taken;
      await this.closeFile();
      throw error;
    }
    this.dropped -= reported;
    await this.storage.savePosition({ ...this.position! }).catch(() => undefined);
  }

  private gatherBatch(date: string, reported: number): { pieces: Uint8Array[]; taken: number } {
    const pieces: Uint8Array[] = [];
    if (reported > 0) {
      const time = new Date(this.queue[0]!.recordedAt).toISOString();
      const notice = new TextEncoder().encode(`${time} [warn] [Ostrel file logs] dropped ${reported} records\n`);
      if (notice.length <= this.limits.file) pieces.push(notice);
    }
    const startedAt = this.clock.now();
    let bytes = pieces[0]?.length ?? 0;
    let taken = 0;
    const hasRoom = () => taken === 0 || (bytes < LOG_BATCH_BYTES && this.clock.now() - startedAt < BATCH_MAX_MS);
    while (this.queue[0] && logDate(this.queue[0].recordedAt) === date && hasRoom()) {
      const { content } = this.takeFirst();
      taken++;
      if (content.length > this.limits.file) {
        this.dropped++;
        continue;
      }
      pieces.push(content);
      bytes += content.length;
    }
    return { pieces, taken };
  }

  /**
   * Writes the pieces in as few calls as possible. A piece that no longer fits goes to the beginning of the file,
   * unsplit.
   */
  private async writeWithWrap(pieces: Uint8Array[]): Promise<void> {
    const { file, position } = this;
    if (!file || !position) throw new Error("No log file is open");
    let next = 0;
    while (next < pieces.length) {
      if (position.offset + pieces[next]!.length > this.limits.file) position.offset = 0;
      const first = next;
      let end = position.offset;
      while (next < pieces.length && end + pieces[next]!.length <= this.limits.file) end += pieces[next++]!.length;
      await file.write(position.offset, joined(pieces.slice(first, next)));
      position.offset = end;
    }
  }

  /** False when the date is older than the kept ones: the device's clock was set back. */
  private async openDate(date: string): Promise<boolean> {
    if (this.file && this.position?.date === date) return true;
    await this.closeFile();
    if (!(await this.retainDates(date))) return false;
    const file = await this.storage.open(date);
    const saved = this.position?.date === date ? this.position.offset : 0;
    const fits = Number.isSafeInteger(saved) && saved >= 0 && saved <= Math.min(file.size, this.limits.file);
    this.file = file;
    this.position = { date, offset: fits ? saved : 0 };
    return true;
  }

  /** Removes all but the newest dates; tells whether the date about to be written is among them. */
  private async retainDates(extra?: string): Promise<boolean> {
    const present = await this.storage.dates();
    const newestFirst = [...new Set(extra ? [...present, extra] : present)].sort().reverse();
    this.maintenanceNeeded = false;
    for (const date of newestFirst.slice(KEPT_DATES)) {
      if (this.position?.date === date) await this.closeFile();
      await this.storage.remove(date).catch(() => this.maintain());
    }
    return !extra || newestFirst.indexOf(extra) < KEPT_DATES;
  }

  private async closeFile(): Promise<void> {
    const { file } = this;
    this.file = undefined;
    await file?.close().catch(() => undefined);
  }
}
