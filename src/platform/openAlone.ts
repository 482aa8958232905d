let last: Promise<unknown> = Promise.resolve();

/**
 * Opens databases one after the other. In the browser, the library keeps the handle of the database that is being
 * opened in one shared place: if two opened at the same time, both would get the later handle, and one would lose its
 * data.
 */
export function openAlone<Opened>(open: () => Promise<Opened>): Promise<Opened> {
  const opened = last.then(open);
  last = opened.catch(() => undefined);
  return opened;
}
