import { runInThisContext } from "node:vm";
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { companionDatabase } from "@/data/database";
import { messages } from "@/data/database/schema";
import * as pullSync from "@/data/sync/pullSync";
import { env } from "@/platform/env";
import { useAppStore } from "@/session/store";
import { startServer, type TestServer } from "../../../../server";
import { fillLocalLegacyChat } from "./fillLocalLegacyChat";
import { useLegacyChatFill } from "./useLegacyChatFill";

let server: TestServer;
let userId: string;
beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  // React Native's test setup replaces these, so the test needs Node's own to reach the server.
  for (const name of ["fetch", "Headers", "Request", "Response"])
    Object.assign(globalThis, { [name]: runInThisContext(name) });
  server = await startServer();
  env.apiBaseUrl = server.url;
});
afterAll(() => server.close());

/** Signs in to an account with one chat for each of these states. */
async function openAccount(...states: string[]): Promise<string[]> {
  server.control.clearFaults();
  const account = server.control.createAccount({ legacy_account: true });
  userId = account.userId;
  const being = server.control.addBeing(userId);
  const ids = states.map(
    (legacy_import_state) => server.control.addChat(userId, being.id, [], { legacy_import_state }).id,
  );
  await useAppStore.getState().logout();
  await useAppStore.getState().login(account.email, account.password);
  return ids;
}
const fills = () => server.control.received("FillLegacyChat", userId).length;
const storedMessages = async () => (await companionDatabase.db.select().from(messages)).length;

async function openScreen(chatId: string) {
  const { result, rerender } = await renderHook((props: { chatId: string }) => useLegacyChatFill(props.chatId, true), {
    initialProps: { chatId },
  });
  const shows = (expected: object) => waitFor(() => expect(result.current).toMatchObject(expected));
  return { shows, open: (next: string) => rerender({ chatId: next }), retry: () => act(() => result.current.retry()) };
}

test("a waiting chat is filled once when it opens and can then be written to", async () => {
  const [chat = ""] = await openAccount("pending");
  const { shows } = await openScreen(chat);
  await shows({ active: true, phase: "filling" });
  await shows({ active: false, phase: "idle" });
  expect([fills(), await storedMessages()]).toEqual([1, 3]);
  expect(await fillLocalLegacyChat(chat, useAppStore.getState().accessToken, "")).toEqual({ status: "not_needed" });
  expect(fills()).toBe(1);
});

test("a chat that opens before the session is renewed is filled afterwards", async () => {
  const [chat = ""] = await openAccount("pending");
  const { accessToken } = useAppStore.getState();
  useAppStore.setState({ accessToken: null });
  const { shows } = await openScreen(chat);
  await shows({ active: true, phase: "filling" });
  expect(fills()).toBe(0);
  await act(() => useAppStore.setState({ accessToken }));
  await shows({ active: false, phase: "idle" });
});

test("a chat that failed waits for the user", async () => {
  const [chat = ""] = await openAccount("failed");
  const { shows, retry } = await openScreen(chat);
  await shows({ active: true, phase: "failed", errorMessage: "" });
  expect(fills()).toBe(0);
  await retry();
  await shows({ active: false, phase: "idle" });
});

test("a refusal is told, and a sync that fails after the fill can be tried again", async () => {
  const [chat = ""] = await openAccount("pending");
  server.control.fault({ at: "FillLegacyChat", does: "refuse", code: "internal" });
  const { shows, retry } = await openScreen(chat);
  await shows({ active: true, phase: "failed", errorMessage: expect.stringMatching(/./) });

  server.control.fault({ at: "PullSync", does: "refuse", code: "internal" });
  await retry();
  await shows({ active: true, phase: "failed", errorMessage: "" });
});

test("a fill that ends after its user has left fetches nothing with their token", async () => {
  const [chat = ""] = await openAccount("pending");
  server.control.fault({ at: "FillLegacyChat", does: "delay", ms: 100 });
  const pulls = jest.spyOn(pullSync, "syncCompanion");
  const filling = fillLocalLegacyChat(chat, useAppStore.getState().accessToken, "");
  await useAppStore.getState().logout();
  expect(await filling).not.toEqual({ status: "not_needed" });
  expect(pulls).not.toHaveBeenCalled();
});

test("callers share one fill, and its end doesn't touch the chat that is open by then", async () => {
  const [first = "", second = ""] = await openAccount("pending", "failed");
  server.control.fault({ at: "FillLegacyChat", does: "delay", ms: 150 });
  const { shows, open } = await openScreen(first);
  await shows({ phase: "filling" });
  const filled = fillLocalLegacyChat(first, useAppStore.getState().accessToken, "");
  await open(second);
  await shows({ phase: "failed" });
  expect(await filled).toEqual({ status: "accepted" });
  await shows({ phase: "failed" });
  expect(fills()).toBe(1);
});
