import type { AppActivity } from "./appState.types";

let active = true;
const listeners = new Set<(active: boolean) => void>();

/** Tests import this file by its own name, "@/platform/appState.node", to move the app between fore- and background. */
export const appState: AppActivity & { set(active: boolean): void } = {
  isActive: () => active,
  subscribe(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  set(next) {
    if (next === active) return;
    active = next;
    [...listeners].forEach((listener) => listener(next));
  },
};
