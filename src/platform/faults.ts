/**
 * Makes the device fail in tests. The Node versions of files, key-value and secure storage check this before each call:
 * `platformFaults.next("files.writeBytes", new Error("disk full"))`, `platformFaults.delay("keyValue", 20)`.
 */
const failures = new Map<string, Error[]>();
const delays = new Map<string, number>();
let isKilled = false;

export const platformFaults = {
  /** The next call of this operation fails with the error. Several errors are used up one after the other. */
  next(operation: string, error: Error): void {
    failures.set(operation, [...(failures.get(operation) ?? []), error]);
  },
  /** Every call of a module ("files") or of one operation ("files.readText") takes this long from now on. */
  delay(target: string, milliseconds: number): void {
    delays.set(target, milliseconds);
  },
  /** Acts as if the system had killed the app: calls no longer return, and nothing changes in the storage. */
  kill(): void {
    isKilled = true;
  },
  isKilled: () => isKilled,
  reset(): void {
    failures.clear();
    delays.clear();
  },
};

type Operations = Record<string, (...args: never[]) => Promise<unknown>>;

export function obeyFaults<T extends Operations>(module: string, operations: T): T {
  const obeying = Object.entries(operations).map(([name, run]) => {
    const operation = `${module}.${name}`;
    const obedient = async (...args: never[]) => {
      const delay = delays.get(operation) ?? delays.get(module);
      if (delay !== undefined) await new Promise((resolve) => setTimeout(resolve, delay));
      if (isKilled) return new Promise<never>(() => {});
      const failure = failures.get(operation)?.shift();
      if (failure) throw failure;
      return run(...args);
    };
    return [name, obedient];
  });
  return Object.fromEntries(obeying) as T;
}
