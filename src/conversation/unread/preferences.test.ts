import { platformFaults } from "@/platform/faults";
import { keyValue } from "@/platform/keyValue";
import { usePhoneChatPreferenceStore } from "./preferences";

const KEY = "ostrel_phone_chat_preferences_1";
const store = usePhoneChatPreferenceStore.getState;
const open = async (userId: string) => {
  await store().hydrate("");
  await store().hydrate(userId);
};

beforeEach(() => keyValue.remove(KEY));
afterEach(() => platformFaults.reset());

test("quick changes don't lose one another, and survive a restart", async () => {
  await keyValue.set(KEY, JSON.stringify({ a: { pinned: "yes", muted: true }, b: 7 }));
  await open("1");
  expect(store().byBeing).toEqual({ a: { muted: true } });
  platformFaults.delay("keyValue", 5);
  await Promise.all([
    store().update("1", "a", { pinned: true }),
    store().update("1", "a", { muted: false }),
    store().update("1", "c", { muted: true }),
  ]);
  await open("1");
  expect(store()).toMatchObject({ ready: true, byBeing: { a: { pinned: true, muted: false }, c: { muted: true } } });
});

test("unreadable preferences are told once, and a retry begins anew; a failed read stays a failure", async () => {
  await keyValue.set(KEY, "[1]");
  await open("1");
  expect(store()).toMatchObject({ ready: false, error: true });
  await expect(store().update("1", "a", { muted: true })).rejects.toThrow("Phone preferences unavailable");
  platformFaults.next("keyValue.get", new Error("busy"));
  await store().hydrate("1", true);
  expect(store()).toMatchObject({ ready: false, error: true });
  await store().hydrate("1", true);
  expect(store()).toMatchObject({ ready: true, error: false, byBeing: {} });
});

test("a save never reaches the next user", async () => {
  await open("1");
  platformFaults.delay("keyValue", 5);
  const saved = store().update("1", "a", { muted: true });
  await new Promise((resolve) => setTimeout(resolve, 1));
  await open("2");
  await saved;
  expect(store()).toMatchObject({ userId: "2", byBeing: {} });
  expect(await keyValue.get(KEY)).toContain('"a"');
});
