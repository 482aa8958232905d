import type { NavigationState } from "./shellStack";
import { routesWithInnerHistory } from "./stackState";

const stack = (...routes: NavigationState["routes"]): NavigationState => ({ type: "stack", routes });
const plain = { name: "page" };

test.each<[string, NavigationState | undefined, string[]]>([
  ["before the first screen", undefined, []],
  ["a stack of one", stack({ ...plain, key: "a", state: stack(plain) }), []],
  [
    "a stack that can go back, at any depth",
    stack({ key: "a", name: "(shell)", state: stack({ ...plain, key: "b", state: stack(plain, plain) }) }),
    ["a", "b"],
  ],
  [
    "one that is back at its first screen",
    stack({ ...plain, key: "a", state: { ...stack(plain, plain), index: 0 } }),
    [],
  ],
  ["tabs have no way back", stack({ ...plain, key: "a", state: { type: "tab", routes: [plain, plain] } }), []],
])("%s", (_name, state, found) => {
  expect([...routesWithInnerHistory(state)].sort()).toEqual(found);
});
