const TROUBLES = {
  damaged: /disk image is malformed|not a database/i,
  full: /disk is full|no space left|quota/i,
  locked: /is locked|access handle/i,
};

/** Looks at SQLite's messages: some devices don't pass on its error codes, and the query builder wraps errors. */
export function storageTrouble(error: unknown): keyof typeof TROUBLES | undefined {
  const reason = String(error instanceof Error ? (error.cause ?? error) : error);
  return (Object.keys(TROUBLES) as (keyof typeof TROUBLES)[]).find((trouble) => TROUBLES[trouble].test(reason));
}

const LOOK_AGAIN_MS = 200;
const LONGEST_LOCK_MS = 15_000;

/** Tries again while the database is locked: in the browser, the previous page keeps it for a moment. */
export async function whenUnlocked<Opened>(open: () => Promise<Opened>): Promise<Opened> {
  const endsAt = Date.now() + LONGEST_LOCK_MS;
  for (;;) {
    try {
      return await open();
    } catch (error) {
      if (storageTrouble(error) !== "locked" || Date.now() > endsAt) throw error;
      await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
    }
  }
}
