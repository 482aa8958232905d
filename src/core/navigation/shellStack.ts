import { nextFrame } from "@/platform/clock";

/** The parts of the router's navigation object that are needed to replace the shell's stack. */
export interface RootNavigation {
  getState(): NavigationState | undefined;
  dispatch(action: { type: "RESET"; payload: NavigationState; target: string }): void;
}

/** The parts of a navigator's state that the app reads. */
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
  /** The first screens of the stack inside this screen. */
  state?: { routes: StackRoute[] };
}

const SHELL = "(shell)";

export function shellState(navigation: RootNavigation): NavigationState | undefined {
  return navigation.getState()?.routes.find(({ name }) => name === SHELL)?.state;
}

/**
 * Replaces the signed-in shell's stack by these screens, the last one on top. Returns false while there is no shell. If
 * the stack already holds only the named screen, without parameters, it is kept instead of being drawn anew.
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

/**
 * Like `resetShellStack`, but waits until the current render is on the screen. The user may go elsewhere meanwhile, so
 * `isWanted` is asked only then.
 */
export async function resetShellStackAfterCommit(
  navigation: RootNavigation,
  screens: string | StackRoute[],
  isWanted: () => boolean,
) {
  await nextFrame();
  await nextFrame();
  return isWanted() && resetShellStack(navigation, screens);
}
