import { resetShellStack, type RootNavigation } from "./shellStack";

const chat = { name: "chat/index" };
const settings = { name: "settings/index" };

test.each<[string, object[] | undefined, string | { name: string }[], boolean, object[] | null]>([
  ["no shell", undefined, "chat/index", false, null],
  ["other screens give way", [chat, settings], "chat/index", true, [chat]],
  ["several screens", [chat], [chat, settings], true, [chat, settings]],
  ["a screen that is there alone isn't drawn anew", [{ ...chat, params: {} }], "chat/index", true, null],
  ["the same screen showing something else", [{ ...chat, params: { id: "1" } }], "chat/index", true, [chat]],
])("%s", (_name, routes, screens, isReset, shown) => {
  const dispatch = jest.fn();
  const state = { key: "stack-1", routes };
  const navigation = { getState: () => ({ routes: routes ? [{ name: "(shell)", state }] : [] }), dispatch };
  expect(resetShellStack(navigation as unknown as RootNavigation, screens)).toBe(isReset);
  expect(dispatch.mock.lastCall?.[0].payload.routes ?? null).toEqual(shown);
});
