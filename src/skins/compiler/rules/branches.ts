import type ts from "typescript";

/** Conditions by their text, and whether each is true. */
export type Guards = ReadonlyMap<string, boolean>;

/** A value of the host that reaches a control. */
export type Occurrence = {
  path: string;
  /** The attribute that it was given as. */
  prop?: string;
  target: ts.Node;
};

/** One way in which an export can draw. */
export type Branch = { guards: Guards; occurrences: readonly Occurrence[] };

export const NO_GUARDS: Guards = new Map();

/** The branches of code that draws nothing of the host. */
export const PLAIN: readonly Branch[] = [{ guards: NO_GUARDS, occurrences: [] }];

export const isPlain = (branches: readonly Branch[]): boolean =>
  branches.every(({ occurrences }) => occurrences.length === 0);

export function mergeGuards(a: Guards, b: Guards): Guards | undefined {
  if (b.size === 0) return a;
  const merged = new Map(a);
  for (const [key, truth] of b) {
    if (merged.get(key) === !truth) return undefined;
    merged.set(key, truth);
  }
  return merged;
}

/** Combines each entry of one list with each entry of the other, except where they contradict each other. */
export const mergeLists = (as: readonly Guards[], bs: readonly Guards[]): Guards[] =>
  as.flatMap((a) => bs.flatMap((b) => mergeGuards(a, b) ?? []));

const textOf = (guards: Guards, without?: string): string =>
  [...guards]
    .filter(([key]) => key !== without)
    .map(([key, truth]) => `${truth ? "+" : "-"}${key}`)
    .sort()
    .join("\n");

/**
 * Merges two entries that differ only in whether one condition is true: that condition doesn't matter. Most conditions
 * in a skin concern its looks, and each of them would otherwise double the list.
 */
function mergeTwins<Entry extends { guards: Guards }>(
  entries: readonly Entry[],
  contentOf: (entry: Entry) => string,
): Entry[] {
  const known = new Map<string, Entry>();
  const add = (entry: Entry): void => {
    const content = contentOf(entry);
    for (const [key, truth] of entry.guards) {
      const twin = `${content}\n\n${textOf(new Map([...entry.guards, [key, !truth]]))}`;
      if (!known.delete(twin)) continue;
      const guards = new Map(entry.guards);
      guards.delete(key);
      return add({ ...entry, guards });
    }
    known.set(`${content}\n\n${textOf(entry.guards)}`, entry);
  };
  entries.forEach(add);
  return [...known.values()];
}

export const simplifyGuards = (list: readonly Guards[]): Guards[] =>
  list.length < 2
    ? [...list]
    : mergeTwins(
        list.map((guards) => ({ guards })),
        () => "",
      ).map(({ guards }) => guards);

const contentOf = ({ occurrences }: Branch): string =>
  occurrences
    .map(
      ({ path, prop = "", target }) => `${path} ${prop} ${target.getSourceFile().fileName} ${target.pos} ${target.end}`,
    )
    .sort()
    .join("\n");

export const simplifyBranches = (branches: readonly Branch[]): Branch[] =>
  branches.length < 2 ? [...branches] : mergeTwins(branches, contentOf);

/** The branches that are possible under one of the guards, with the conditions of that guard. */
export const guardBranches = (branches: readonly Branch[], guards: readonly Guards[]): Branch[] =>
  branches.flatMap((branch) =>
    guards.flatMap((guard) => {
      const merged = mergeGuards(branch.guards, guard);
      return merged ? [{ guards: merged, occurrences: branch.occurrences }] : [];
    }),
  );
