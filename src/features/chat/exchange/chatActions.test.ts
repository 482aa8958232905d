import { getCompanionClient } from "@/core/rpc/client";
import { startNewSession } from "@/core/sessionGuard";
import { applyClientSettings, resetClientSettings, useClientSettings } from "@/core/settings/clientSettings";
import { until } from "@/core/shared/waiting.testing";
import { companionDatabase } from "@/data/database";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { startRealtimeBridge } from "@/data/realtime/bridge";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { syncCompanion } from "@/data/sync/pullSync";
import { enqueueCompanionSync } from "@/data/sync/queue";
import { env } from "@/platform/env";
import { setSession } from "@/session/state";
import { startServer, type TestServer } from "../../../../server";
import { createChatActions } from "./chatActions";
import { setMutating } from "./chatLocks";

const draftKey = "chat:1:10";
const realtime = useCompanionRealtimeStore.getState;
const drafts = useChatDraftStore.getState;
const replaceReply = jest.fn();
let server: TestServer;
let userId: string;
let chat: { id: string; messageIds: string[] };
let stored: ChatMessage[];
let currentRequestId = "";
let actions: ReturnType<typeof createChatActions>;
let stop: () => void;

beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  Object.assign(env, { apiBaseUrl: server.url, webSocketUrl: server.wsUrl });
});
afterAll(() => server.close());

beforeEach(async () => {
  startNewSession();
  resetClientSettings();
  const account = server.control.createAccount();
  ({ userId } = account);
  const { id: beingId } = server.control.addBeing(userId);
  chat = server.control.addChat(userId, beingId, ["Hello", "Hi!"]);
  stored = chat.messageIds.map((id, place) => ({ id, role: place ? "assistant" : "user" }) as ChatMessage);
  const { accessToken } = await getCompanionClient().login({ identifier: account.email, password: account.password });
  await companionDatabase.write((writer) => writer.reset());
  await syncCompanion(accessToken);
  setSession({ authPhase: "authenticated", userId, accessToken });
  ({ stop } = startRealtimeBridge({ userId, accessToken }, () => ({})));
  await until(() => useClientSettings.getState().ready);
  actions = createChatActions(
    { beingId, chatId: chat.id, draftKey, enabled: true },
    {
      storedMessages: () => stored,
      currentRequestId: () => currentRequestId,
      isFailureRetryable: () => true,
      replaceReply,
    },
  );
  replaceReply.mockClear();
});
afterEach(async () => {
  stop();
  server.control.clearFaults();
  useChatDraftStore.setState({ drafts: {}, quotes: {}, pending: {} });
  // Waits for the pulls that are still running, since the queue is serial.
  await enqueueCompanionSync("manual_pull", async () => undefined);
});

const sent = () => server.control.received("user_message", userId).length;

test("a message can be stopped until it leaves; then nothing of it is left", async () => {
  const sending = actions.sendMessage("Hello", []);
  currentRequestId = realtime().pendingUserMessageByChatId[chat.id]!.client_message_id;
  expect(await actions.stopReply()).toBe(true);
  expect(await sending).toBe(false);
  expect([sent(), drafts().pending]).toEqual([0, {}]);
  expect(realtime()).toMatchObject({ pendingUserMessageByChatId: {}, errorByChatId: {} });
});

test("one thing at a time: nothing is sent beside another message, a reply or a change", async () => {
  setMutating(chat.id, true);
  expect(await actions.sendMessage("Hello", [])).toBe(false);
  setMutating(chat.id, false);
  const both = [actions.sendMessage("Hello", []), actions.sendMessage("Hello", [])];
  expect(await Promise.all(both)).toEqual([true, false]);
  expect(await actions.sendMessage("And", [])).toBe(false);
  expect(await actions.deleteMessage(chat.messageIds[0]!)).toBe(false);
  await until(() => sent() === 1);
});

test("a text that the content rules hold back says so before anything shows of it", async () => {
  const rules = [{ text: "hello", matchMode: "substring", enabled: true }];
  applyClientSettings({ mode: "snapshot", revision: "1", items: { contentModeration: { enabled: true, rules } } });
  const shown = jest.fn();
  const stopWatching = useCompanionRealtimeStore.subscribe((state) => shown(state.pendingUserMessageByChatId[chat.id]));
  expect(await actions.sendMessage("Hello", [])).toBe(false);
  stopWatching();
  expect(realtime().errorByChatId[chat.id]).toBeTruthy();
  expect(shown.mock.calls).toEqual([[undefined]]);
});

test("a stop that finds no reply running asks what became of the message", async () => {
  currentRequestId = "lost";
  await drafts().setPending(draftKey, { requestId: "lost", text: "Hello", beingId: "2", chatId: chat.id });
  realtime().setChatUI(chat.id, { typing: true });
  expect(await Promise.all([actions.stopReply(), actions.stopReply()])).toEqual([false, false]);
  expect(realtime().stoppingRequestIdByChatId).toEqual({});
  await until(() => drafts().drafts[draftKey] === "Hello");
  expect(realtime().uiByChatId[chat.id]).toEqual({ typing: false });
});

test("a reply that can't be made anew, or can't be fetched, shows as it was", async () => {
  const replyId = chat.messageIds[1]!;
  const isAsItWas = () => {
    expect(replaceReply.mock.calls).toEqual([[expect.objectContaining({ replacedReplyId: replyId })], [null]]);
    expect(realtime().errorByChatId[chat.id]).toBeTruthy();
    replaceReply.mockClear();
  };
  expect(await actions.regenerateMessage("pending-r1")).toBe(false);
  expect(replaceReply).not.toHaveBeenCalled();

  server.control.fault({ at: "RegenerateLatestReply", does: "refuse", code: "internal" });
  expect(await actions.regenerateMessage(replyId)).toBe(false);
  expect(realtime().uiByChatId[chat.id]).toEqual({ typing: false });
  isAsItWas();

  server.control.limitPulls(userId, 0);
  server.control.fault({ at: "sync_changes", does: "drop" });
  server.control.script(userId, { text: "Later", pace: 500 });
  expect(await actions.regenerateMessage(replyId)).toBe(true);
  isAsItWas();
});

test("what the server has done counts as done, though its answer got lost", async () => {
  const [questionId, replyId] = chat.messageIds as [string, string];
  const changes = [
    { at: "RegenerateLatestReply", does: "lose_answer", change: () => actions.regenerateMessage(replyId) },
    {
      at: "UpdateMessage",
      does: "lose_answer",
      change: () => actions.updateMessage(questionId, "Good evening", "user", true),
    },
    { at: "DeleteMessage", does: "repeat", change: () => actions.deleteMessage(questionId) },
  ] as const;
  for (const { at, does, change } of changes) {
    server.control.fault({ at, does });
    expect([at, await change(), realtime().errorByChatId[chat.id] ?? ""]).toEqual([at, true, ""]);
    await until(() => !realtime().uiByChatId[chat.id]?.typing && !realtime().streamByChatId[chat.id]);
  }
  server.control.fault({ at: "DeleteMessage", does: "refuse", code: "unavailable" });
  expect(await actions.deleteMessage(server.control.records(userId, "messages")[0]!.id)).toBe(false);
});
