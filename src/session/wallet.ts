import { useSyncExternalStore } from "react";

/** Told whenever the user's Resonance may have changed, so that whatever shows it can ask the server again. */
const listeners = new Set<() => void>();
let changes = 0;

function subscribeWalletChanged(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function notifyWalletChanged(): void {
  changes++;
  for (const listener of listeners) listener();
}

/** Another value after each change: the `signal` of pages that show the wallet. */
export const useWalletChanges = (): number => useSyncExternalStore(subscribeWalletChanged, () => changes);
