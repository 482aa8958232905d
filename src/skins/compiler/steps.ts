/** Long work that can rest between its steps. */
export type Steps<Result> = Generator<void, Result, void>;

/** Runs all steps without a rest. */
export function finish<Result>(steps: Steps<Result>): Result {
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

/** The app's other work waits no longer than this, or than the longest single step. */
const LONGEST_PIECE_MS = 30;

/** Runs the steps, and awaits `rest` after every `LONGEST_PIECE_MS`. If `rest` fails, the work ends with that error. */
export async function finishInPieces<Result>(steps: Steps<Result>, rest: () => Promise<void>): Promise<Result> {
  for (let start = performance.now(); ;) {
    const step = steps.next();
    if (step.done) return step.value;
    if (performance.now() - start < LONGEST_PIECE_MS) continue;
    await rest();
    start = performance.now();
  }
}
