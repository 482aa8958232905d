import { nextFrame } from "@/platform/clock";

/** The least of the router's navigation object that replacing the shell's stack needs. */
export interface RootNavigation {
  getState(): NavigationState | undefined;
  dispatch(action: { type: "RESET"; payload: NavigationState; target: string }): void;
}

/** The least of a navigator's state that the app reads. */
export interface NavigationState {
  key?: string;
  type?: string;
  index?: number;
  stale?: boolean;
  routes: { key?: string; name: string; params?: object; state?: NavigationState }[];
}

export interface StackRoute {
  name: string;
  params?: object;
  /** What the screen's own stack begins with. */
  state?: { routes: StackRoute[] };
}

const SHELL = "(shell)";

export function shellState(navigation: RootNavigation): NavigationState | undefined {
  return navigation.getState()?.routes.find(({ name }) => name === SHELL)?.state;
}

/**
 * Makes the signed-in shell's stack hold exactly these screens, the last one on top. False while no shell is there.
 * A single screen that is already all there is stays as it is, instead of being drawn anew.
 */
export function resetShellStack(navigation: RootNavigation, screens: string | StackRoute[]): boolean {
  const current = shellState(navigation);
  if (!current?.key) return false;
  const [first, ...others] = current.routes;
  const isAlone = others.length === 0 && Object.keys(first?.params ?? {}).length === 0;
  if (isAlone && first?.name === screens) return true;
  const routes = typeof screens === "string" ? [{ name: screens }] : screens;
  const payload = { ...current, routes, index: routes.length - 1, stale: false };
  navigation.dispatch({ type: "RESET", payload, target: current.key });
  return true;
}

/** The same once the current render is on the screen. */
export async function resetShellStackAfterCommit(navigation: RootNavigation, screens: string | StackRoute[]) {
  await nextFrame();
  await nextFrame();
  return resetShellStack(navigation, screens);
}
