export const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Waits for a condition that depends on the server or the database. */
export async function until(isTrue: () => unknown): Promise<void> {
  for (let waited = 0; !(await isTrue()); waited++) {
    if (waited > 1_000) throw new Error("It never came true");
    await wait(5);
  }
}
