export type Timer = ReturnType<typeof setTimeout> | number;

/** Time as an argument, so that tests can move it. */
export interface Clock {
  /** Epoch milliseconds. */
  now(): number;
  setTimeout(job: () => void, milliseconds: number): Timer;
  clearTimeout(timer: Timer | undefined): void;
  setInterval(job: () => void, milliseconds: number): Timer;
  clearInterval(timer: Timer | undefined): void;
  requestFrame(job: (time: number) => void): number;
  cancelFrame(frame: number): void;
}

/** Not on Node, whose frames are short timers. */
const draws = () => typeof requestAnimationFrame === "function";

export const systemClock: Clock = {
  now: () => Date.now(),
  setTimeout: (job, milliseconds) => setTimeout(job, milliseconds),
  clearTimeout: (timer) => clearTimeout(timer),
  setInterval: (job, milliseconds) => setInterval(job, milliseconds),
  clearInterval: (timer) => clearInterval(timer),
  requestFrame: (job) => (draws() ? requestAnimationFrame(job) : Number(setTimeout(() => job(performance.now()), 16))),
  cancelFrame: (frame) => (draws() ? cancelAnimationFrame(frame) : clearTimeout(frame)),
};

const IDLE_WITHIN_MS = 250;

/** The next moment in which nothing has to be drawn, or a quarter of a second from now. */
export const idleMoment = () =>
  new Promise<void>((resolve) => {
    if (typeof requestIdleCallback !== "function") resolve();
    else requestIdleCallback(() => resolve(), { timeout: IDLE_WITHIN_MS });
  });

export const nextFrame = () => new Promise<void>((resolve) => systemClock.requestFrame(() => resolve()));
