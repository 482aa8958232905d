import type { NavigationState } from "./shellStack";

function canGoBack(state: NavigationState | undefined): boolean {
  if (!state) return false;
  const focused = state.index ?? state.routes.length - 1;
  return (state.type === "stack" && focused > 0) || canGoBack(state.routes[focused]?.state);
}

/** The screens whose inner stack can go back: a swipe there belongs to that stack, not to the one around it. */
export function routesWithInnerHistory(state: NavigationState | undefined, found = new Set<string>()): Set<string> {
  for (const { key, state: inner } of state?.routes ?? []) {
    if (key && canGoBack(inner)) found.add(key);
    routesWithInnerHistory(inner, found);
  }
  return found;
}
