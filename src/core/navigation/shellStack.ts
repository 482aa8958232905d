/** The least of the router's navigation object that replacing the shell's stack needs. */
export interface RootNavigation {
  getState(): NavigationState | undefined;
  dispatch(action: { type: "RESET"; payload: NavigationState; target?: string }): void;
}

interface NavigationRoute {
  key?: string;
  name: string;
  params?: object;
  state?: NavigationState;
}

interface NavigationState {
  key?: string;
  index?: number;
  routes: NavigationRoute[];
}

export interface StackRoute {
  name: string;
  params?: object;
  state?: { routes: StackRoute[]; index?: number };
}

const SHELL = "(shell)";

/** Makes the signed-in shell's stack hold exactly these screens, the last one on top. False without a shell. */
export function resetShellStack(navigation: RootNavigation, screens: string | StackRoute[]): boolean {
  const root = navigation.getState();
  const shell = root?.routes.find(({ name }) => name === SHELL);
  if (!root || !shell) return false;
  const routes = typeof screens === "string" ? [{ name: screens }] : screens;
  const state = { routes, index: routes.length - 1 };
  if (shell.state?.key) {
    navigation.dispatch({ type: "RESET", payload: state, target: shell.state.key });
  } else {
    const withShell = root.routes.map((route) => (route === shell ? { ...route, state } : route));
    navigation.dispatch({ type: "RESET", payload: { ...root, routes: withShell } });
  }
  return true;
}

/** The same once the current render is on the screen. */
export async function resetShellStackAfterCommit(navigation: RootNavigation, screens: string | StackRoute[]) {
  await nextFrame();
  await nextFrame();
  return resetShellStack(navigation, screens);
}

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));
