import { create } from "zustand";
import { sessionStore } from "@/session/state";

/** The user's unsaved changes to one thing. */
export interface Changes {
  edits: object;
  /** The server's state of the thing when the user began to edit. */
  seen?: unknown;
  /** The edits that are on their way to the server. */
  saving?: object;
  failure: string;
  toast: number;
}

export const untouched: Changes = { edits: {}, failure: "", toast: 0 };
/** Keyed by what the changes are about, because no page owns them. */
export const useChanges = create<Record<string, Changes | undefined>>()(() => ({}));

// The next user mustn't see this user's unsaved changes.
sessionStore.subscribe(({ userId }, before) => {
  if (userId !== before.userId) useChanges.setState({}, true);
});

const isPlain = (value: unknown) => Array.isArray(value) || Object.getPrototypeOf(value ?? 0) === Object.prototype;

const textOf = (value: unknown) =>
  JSON.stringify(value, (_, part: unknown) => (typeof part === "bigint" ? String(part) : part));

export const isSame = (one: unknown, other: unknown): boolean =>
  Object.is(one ?? null, other ?? null) || (isPlain(one) && isPlain(other) && textOf(one) === textOf(other));

/** Whether a form about this is being saved, for components outside the form. */
export const useIsSaving = (...about: readonly unknown[]): boolean =>
  useChanges((all) => all[JSON.stringify(about)]?.saving !== undefined);

/** The known fields with the values that were just saved, except where the server has sent a newer value. */
export function withTaken<Fields extends object>(
  known: Fields,
  taken: { fields: Partial<Fields>; before: Fields },
): Fields {
  const isOld = ([field]: [string, unknown]) =>
    field in known && isSame(known[field as keyof Fields], taken.before[field as keyof Fields]);
  return { ...known, ...Object.fromEntries(Object.entries(taken.fields).filter(isOld)) };
}

const identities = new WeakMap<object, number>();
let known = 0;

/** Returns a number that tells an object from others with the same content, such as a document that is read twice. */
export function identityOf(thing: object): number {
  if (!identities.has(thing)) identities.set(thing, ++known);
  return identities.get(thing)!;
}
