import type { UICompileResult } from "../compiler";

const MOST_ENTRIES = 8;
/** In bytes. A character counts as two. */
const MOST_SIZE = 8 * 1024 * 1024;

type Entry = { result: UICompileResult; size: number; owners: Set<AbortSignal | undefined> };

/**
 * Keeps the latest compiles, the most recently used last. A result stays while one of its callers' signals is alive.
 * Results for callers without a signal stay until newer ones take their place.
 */
export function createResultCache() {
  const entries = new Map<string, Entry>();
  const watched = new WeakSet<AbortSignal>();

  function retain(entry: Entry, owner: AbortSignal | undefined): void {
    entry.owners.add(owner);
    if (!owner || watched.has(owner)) return;
    watched.add(owner);
    owner.addEventListener("abort", () => {
      for (const [key, { owners }] of [...entries]) if (owners.delete(owner) && owners.size === 0) entries.delete(key);
    });
  }

  return {
    get(key: string, owner: AbortSignal | undefined): UICompileResult | undefined {
      const entry = entries.get(key);
      if (!entry) return undefined;
      retain(entry, owner);
      entries.delete(key);
      entries.set(key, entry);
      return entry.result;
    },
    set(key: string, result: UICompileResult, owner: AbortSignal | undefined): void {
      const entry = { result, size: 2 * (key.length + JSON.stringify(result).length), owners: new Set([owner]) };
      retain(entry, owner);
      entries.delete(key);
      entries.set(key, entry);
      let total = [...entries.values()].reduce((sum, { size }) => sum + size, 0);
      for (const [oldest, { size }] of entries) {
        if (entries.size <= MOST_ENTRIES && total <= MOST_SIZE) break;
        entries.delete(oldest);
        total -= size;
      }
    },
    clear: () => entries.clear(),
  };
}
