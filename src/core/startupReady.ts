import { useEffect, useSyncExternalStore } from "react";

/** Set once per process, by the first screen that is ready to be shown. Until then the brand covers the app. */
let ready = false;
const listeners = new Set<() => void>();

function markStartupReady(): void {
  if (ready) return;
  ready = true;
  console.info("[OstrelStartup] ready");
  listeners.forEach((listener) => listener());
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function useStartupReady(): boolean {
  return useSyncExternalStore(subscribe, () => ready);
}

export function useMarkStartupReady(isReady: boolean): void {
  useEffect(() => {
    if (isReady) markStartupReady();
  }, [isReady]);
}
