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

/** False on Node, where a short timer stands for a frame. */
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

/** Resolves when nothing has to be drawn, or after a quarter of a second at the latest. */
export const idleMoment = () =>
  new Promise<void>((resolve) => {
    if (typeof requestIdleCallback !== "function") resolve();
    else requestIdleCallback(() => resolve(), { timeout: IDLE_WITHIN_MS });
  });

/** Gives the thread to whatever waits for it, such as a touch, in the middle of long work. */
export const breathe = () => new Promise<void>((resolve) => systemClock.setTimeout(resolve, 0));

export const nextFrame = () => new Promise<void>((resolve) => systemClock.requestFrame(() => resolve()));
