export type Members = Record<string, unknown>;

const nothing = () => undefined;

/** Only development has these; with one of them, packaged files would have addresses that a release doesn't give them. */
export const absentModules = ["EXDevLauncher", "ExpoGo", "ExponentKernel"];

/**
 * Something native: it has the members that are given, and whatever else is asked of it is done without effect. `other`
 * makes those other members.
 */
export function standIn(members: Members, other: (name: string) => unknown = () => nothing): Members {
  return new Proxy(members, {
    get(known, name) {
      if (typeof name === "symbol" || name === "then" || name === "toJSON") return undefined;
      return name in known ? known[name] : (known[name] = other(name));
    },
    has: () => true,
  });
}
