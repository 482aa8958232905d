interface Flight {
  result: Promise<unknown>;
  waiting: number;
  controller: AbortController;
}

/**
 * Runs one job per key for all callers that wait for it. A caller that gives up fails alone, with the error from
 * `cancelled`. When no caller is left the job is aborted, and the next caller starts a new one.
 */
export function createSharedWork(cancelled: () => Error) {
  const flights = new Map<string, Flight>();

  function start(key: string, job: (signal: AbortSignal) => Promise<unknown>): Flight {
    const controller = new AbortController();
    // Starts the job a moment later, so that it never runs for a caller that gives up at once.
    const result = Promise.resolve().then(() => {
      if (controller.signal.aborted) throw cancelled();
      return job(controller.signal);
    });
    const flight = { result, waiting: 0, controller };
    const forget = () => void (flights.get(key) === flight && flights.delete(key));
    result.then(forget, forget);
    flights.set(key, flight);
    return flight;
  }

  return {
    join<Result>(
      key: string,
      signal: AbortSignal | undefined,
      job: (signal: AbortSignal) => Promise<Result>,
    ): Promise<Result> {
      if (signal?.aborted) return Promise.reject(cancelled());
      const flight = flights.get(key) ?? start(key, job);
      flight.waiting += 1;
      return new Promise<Result>((resolve, reject) => {
        const giveUp = () => {
          signal?.removeEventListener("abort", giveUp);
          reject(cancelled());
          flight.waiting -= 1;
          if (flight.waiting > 0 || flights.get(key) !== flight) return;
          flights.delete(key);
          flight.controller.abort();
        };
        signal?.addEventListener("abort", giveUp);
        const settle =
          <Value>(report: (value: Value) => void) =>
          (value: Value) => {
            signal?.removeEventListener("abort", giveUp);
            report(value);
          };
        (flight.result as Promise<Result>).then(settle(resolve), settle(reject));
      });
    },
    /** Aborts every job, even if callers still wait for it. */
    abortAll(): void {
      const ended = [...flights.values()];
      flights.clear();
      for (const { controller } of ended) controller.abort();
    },
  };
}
