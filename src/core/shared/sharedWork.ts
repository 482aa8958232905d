interface Flight {
  result: Promise<unknown>;
  waiting: number;
  controller: AbortController;
}

/**
 * Runs one job per key for all who wait for it. Whoever gives up fails alone, with what `cancelled` makes; when nobody
 * waits any more the job is aborted, and the next caller starts anew.
 */
export function createSharedWork(cancelled: () => Error) {
  const flights = new Map<string, Flight>();

  function start(key: string, job: (signal: AbortSignal) => Promise<unknown>): Flight {
    const controller = new AbortController();
    // On the next turn, so that a caller who gives up at once costs nothing.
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
    /** Aborts every job, whoever waits. */
    abortAll(): void {
      const ended = [...flights.values()];
      flights.clear();
      for (const { controller } of ended) controller.abort();
    },
  };
}
