type VisibilityStore = {
  has(key: string): boolean;
  /** Notifies only the rows whose visibility changes. */
  publish(keys: readonly string[]): void;
  subscribe(key: string, listener: () => void): () => void;
};

export function createVisibilityStore(): VisibilityStore {
  let visible = new Set<string>();
  const listeners = new Map<string, Set<() => void>>();
  return {
    has: (key) => visible.has(key),
    publish(keys) {
      const before = visible;
      visible = new Set(keys);
      for (const key of new Set([...before, ...visible])) {
        if (before.has(key) !== visible.has(key)) listeners.get(key)?.forEach((listener) => listener());
      }
    },
    subscribe(key, listener) {
      const ofKey = listeners.get(key) ?? new Set();
      listeners.set(key, ofKey.add(listener));
      return () => {
        ofKey.delete(listener);
        if (ofKey.size === 0 && listeners.get(key) === ofKey) listeners.delete(key);
      };
    },
  };
}
