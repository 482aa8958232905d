export interface CollectionTask {
  userId: string;
  /** YYYY-MM-DD, as the day's file is named. */
  logDate: string;
  /** Empty when an older server asked. */
  taskId: string;
  uploadToken: string;
}

const isSame = (a: CollectionTask, b: CollectionTask) =>
  a.userId === b.userId && a.logDate === b.logDate && a.taskId === b.taskId;

/** Runs the task that the server asked for last, and breaks off the one before it. */
export class CollectionRunner {
  private current: { task: CollectionTask; abort: AbortController } | undefined;
  private pending: CollectionTask | undefined;
  private draining = false;

  constructor(
    private readonly execute: (task: CollectionTask, signal: AbortSignal) => Promise<void>,
    private readonly idle: () => void,
  ) {}

  /** Starts the task instead of the running one. `undefined` only stops the running task. */
  accept(task: CollectionTask | undefined): void {
    if (task && this.current && !this.current.abort.signal.aborted && isSame(task, this.current.task)) return;
    this.pending = task;
    this.current?.abort.abort();
    if (!this.draining) void this.drain();
  }

  private async drain(): Promise<void> {
    this.draining = true;
    while (this.pending) {
      const running = { task: this.pending, abort: new AbortController() };
      this.pending = undefined;
      this.current = running;
      await this.execute(running.task, running.abort.signal).catch(() => undefined);
      if (this.current === running) this.current = undefined;
    }
    this.draining = false;
    this.idle();
  }
}
