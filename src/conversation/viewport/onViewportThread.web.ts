/** The browser has one thread: what a measurement changes takes effect before the next paint. */
export function onViewportThread<Args extends unknown[]>(worklet: (...args: Args) => void, ...args: Args): void {
  worklet(...args);
}
