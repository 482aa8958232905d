/** Long work that can rest between its steps. */
export type Steps<Result> = Generator<void, Result, void>;

/** Does all of it in one go. */
export function finish<Result>(steps: Steps<Result>): Result {
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

/** What else the app has to do waits no longer than this, or than the longest step. */
const LONGEST_PIECE_MS = 30;

/** Rests whenever it has taken a while. A rest that fails ends the work. */
export async function finishInPieces<Result>(steps: Steps<Result>, rest: () => Promise<void>): Promise<Result> {
  for (let start = performance.now(); ;) {
    const step = steps.next();
    if (step.done) return step.value;
    if (performance.now() - start < LONGEST_PIECE_MS) continue;
    await rest();
    start = performance.now();
  }
}
