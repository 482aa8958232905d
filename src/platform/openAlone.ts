let last: Promise<unknown> = Promise.resolve();

/**
 * Opens databases one after the other. In the browser the library holds the handle of a database that opens in one
 * shared place: two that opened at the same moment would both be the later one, and each other's data would be gone.
 */
export function openAlone<Opened>(open: () => Promise<Opened>): Promise<Opened> {
  const opened = last.then(open);
  last = opened.catch(() => undefined);
  return opened;
}
