/** Runs one job per key at a time; callers during the run get the same promise. */
export function createSingleFlight<Key = string>() {
  const running = new Map<Key, Promise<unknown>>();
  return function singleFlight<Result>(key: Key, job: () => Promise<Result>): Promise<Result> {
    const current = running.get(key) as Promise<Result> | undefined;
    if (current) return current;
    const started = job().finally(() => {
      if (running.get(key) === started) running.delete(key);
    });
    running.set(key, started);
    return started;
  };
}

/** Runs jobs of one key one after the other, in the order they came. A failed job doesn't hold up the next. */
export function createSerialQueue<Key = string>() {
  const tails = new Map<Key, Promise<unknown>>();
  return function enqueue<Result>(key: Key, job: () => Promise<Result>): Promise<Result> {
    const previous = tails.get(key) ?? Promise.resolve();
    const result = previous.then(job, job);
    const tail = result
      .catch(() => undefined)
      .then(() => {
        if (tails.get(key) === tail) tails.delete(key);
      });
    tails.set(key, tail);
    return result;
  };
}

/** Runs at most `atOnce` jobs at the same time; the others wait in the order they came. */
export function createLimit(atOnce: number) {
  const waiting: (() => void)[] = [];
  let free = atOnce;
  return async function inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
    if (free > 0) free--;
    else await new Promise<void>((resolve) => waiting.push(resolve));
    try {
      return await job();
    } finally {
      const next = waiting.shift();
      if (next) next();
      else free++;
    }
  };
}

/** Newest load wins: `begin()` outdates every earlier run; each run asks `isCurrent()` after its awaits. */
export function createLatest() {
  let newest = 0;
  return {
    begin(): { isCurrent(): boolean } {
      const mine = ++newest;
      return { isCurrent: () => mine === newest };
    },
    cancel(): void {
      newest++;
    },
  };
}
