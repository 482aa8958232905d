import { eq } from "drizzle-orm";
import { feedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { applyClientSettings } from "@/core/settings/clientSettings";
import { companionDatabase } from "@/data/database";
import { chats, messages } from "@/data/database/schema";
import { env } from "@/platform/env";
import { useAppStore } from "@/session/store";
import { startServer, type TestServer } from "../../../../server";
import { copyChat, renameChat } from "./chatOperations";

let server: TestServer;
let chat: { id: string };
const onAccepted = jest.fn();
const shownText = () => feedback.getSnapshot().entry?.options.text;
const titles = async () => (await companionDatabase.db.select().from(chats)).map(({ title }) => title).sort();

beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  env.apiBaseUrl = server.url;
});
afterAll(() => server.close());

beforeEach(async () => {
  server.control.clearFaults();
  feedback.clear();
  onAccepted.mockClear();
  const account = server.control.createAccount();
  const being = server.control.addBeing(account.userId);
  chat = server.control.addChat(account.userId, being.id, ["Hello", "Hi!"], { title: "Bread" });
  await useAppStore.getState().logout();
  await useAppStore.getState().login(account.email, account.password);
  // Without content rules the app doesn't send any text of the user.
  applyClientSettings({ mode: "snapshot", revision: "1", items: { contentModeration: { enabled: true, rules: [] } } });
});

test("a renamed chat has its new name on the device when the rename ends", async () => {
  await renameChat(chat.id, "  Sourdough ", onAccepted);
  expect(await titles()).toEqual(["Sourdough"]);
  expect(onAccepted).toHaveBeenCalledTimes(1);
  expect(shownText()).toBeUndefined();
});

test("a copy stands beside its original with all messages, also when its answer got lost", async () => {
  server.control.fault({ at: "CopyChat", does: "lose_answer" });
  await copyChat(chat.id, onAccepted);
  expect(await titles()).toEqual(["Bread", "Bread"]);
  const [copy] = (await companionDatabase.db.select().from(chats)).filter(({ id }) => id !== chat.id);
  const copied = await companionDatabase.db.select().from(messages).where(eq(messages.chatId, copy!.id));
  expect(copied.map(({ text }) => text).sort()).toEqual(["Hello", "Hi!"]);
  expect(shownText()).toBeUndefined();
});

test("a refused change says so and isn't taken for done", async () => {
  server.control.fault({ at: "RenameChat", does: "refuse", code: "internal" });
  await renameChat(chat.id, "Sourdough", onAccepted);
  expect(onAccepted).not.toHaveBeenCalled();
  expect(shownText()).toBe(t("errors.operations.renameChatFailed"));
  expect(await titles()).toEqual(["Bread"]);
});

test("a change that the device can't fetch yet is done all the same, and the user learns why it doesn't show", async () => {
  server.control.fault({ at: "PullSync", does: "refuse", code: "unavailable" });
  await copyChat(chat.id, onAccepted);
  expect(onAccepted).toHaveBeenCalledTimes(1);
  expect(shownText()).toBe(t("chat.conversationCopiedOffline"));
});

test("after a sign-out a late failure stays silent", async () => {
  server.control.fault({ at: "CopyChat", does: "delay", ms: 100 });
  const copying = copyChat(chat.id, onAccepted);
  await useAppStore.getState().logout();
  await copying;
  expect(onAccepted).not.toHaveBeenCalled();
  expect(shownText()).toBeUndefined();
});
