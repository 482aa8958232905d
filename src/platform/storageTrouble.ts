const TROUBLES = {
  damaged: /disk image is malformed|not a database/i,
  full: /disk is full|no space left|quota/i,
  locked: /is locked|access handle/i,
};

/** By SQLite's own words: its codes don't reach us on every device, and the query builder wraps its errors. */
export function storageTrouble(error: unknown): keyof typeof TROUBLES | undefined {
  const reason = String(error instanceof Error ? (error.cause ?? error) : error);
  return (Object.keys(TROUBLES) as (keyof typeof TROUBLES)[]).find((trouble) => TROUBLES[trouble].test(reason));
}

const LOOK_AGAIN_MS = 200;
const LONGEST_LOCK_MS = 15_000;

/** In the browser, a page that is just being left holds its databases for a moment longer. */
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
