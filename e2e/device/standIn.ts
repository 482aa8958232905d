export type Members = Record<string, unknown>;

const nothing = () => undefined;

/**
 * These modules exist only in development. If one of them existed here, packaged files would get addresses that they
 * don't have in a release.
 */
export const absentModules = ["EXDevLauncher", "ExpoGo", "ExponentKernel"];

/**
 * Stands in for a native object. It has the given members. `other` makes every other member; by default these are
 * functions that do nothing.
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
