import { useSyncExternalStore } from "react";

const listeners = new Set<() => void>();
let revision = 0;

/** Tells when the account's cards or stories have changed on the server; gives the way to stop listening. */
function subscribeRoleplay(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function invalidateRoleplay(): void {
  revision++;
  for (const listener of [...listeners]) listener();
}

/** Another number after each change. */
export const useRoleplayRevision = () => useSyncExternalStore(subscribeRoleplay, () => revision);
