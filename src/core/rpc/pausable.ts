/** Long work that yields wherever the thread may turn to something else for a moment. */
export type Pausable<Result> = Generator<void, Result, void>;

const SLICE_MS = 8;

export function finishNow<Result>(work: Pausable<Result>): Result {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

/** Gives the thread back every half frame, so that the screen goes on moving. */
export async function finishInSlices<Result>(work: Pausable<Result>): Promise<Result> {
  let pauseAt = Date.now() + SLICE_MS;
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
    if (Date.now() >= pauseAt) {
      await new Promise((resolve) => setTimeout(resolve, 0));
      pauseAt = Date.now() + SLICE_MS;
    }
  }
}
