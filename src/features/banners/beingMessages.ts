import type { RealtimeBridgeHandlers } from "@/data/realtime/bridge";

type Listener = NonNullable<RealtimeBridgeHandlers["onPhoneMessages"]>;

const listeners = new Set<Listener>();

/**
 * Calls the listener with messages that beings have just written by themselves. Returns a function that unsubscribes.
 */
export function onBeingMessages(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const announceBeingMessages: Listener = (...report) => {
  for (const listener of [...listeners]) listener(...report);
};
