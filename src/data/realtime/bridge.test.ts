import { act } from "react";
import { startServer, type TestServer } from "@/../server";
import { feedback } from "@/core/feedback/feedback";
import { getCompanionClient } from "@/core/rpc/client";
import { startNewSession } from "@/core/session/guard";
import { resetClientSettings, useClientSettings } from "@/core/settings/clientSettings";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { enqueueCompanionSync } from "@/data/sync/pullSync";
import { systemClock } from "@/platform/clock";
import { env } from "@/platform/env";
import { startRealtimeBridge, type RealtimeBridgeHandlers } from "./bridge";
import { usePhoneTypingState } from "./phoneTypingState";
import { useCompanionRealtimeStore, type AssistantStream } from "./realtimeStore";
import { createStreamBuffer } from "./streamBuffer";

let server: TestServer;
let account: { userId: string; email: string; password: string };
let stop = () => {};
const realtime = useCompanionRealtimeStore.getState;

async function until(isTrue: () => unknown): Promise<void> {
  for (let waited = 0; !isTrue(); waited++) {
    if (waited > 400) throw new Error("It never came true");
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
}

async function connect(handlers: RealtimeBridgeHandlers = {}) {
  startNewSession();
  // Those of the last connection don't tell that this one has begun.
  resetClientSettings();
  const { email: identifier, password } = account;
  const { accessToken } = await getCompanionClient().login({ identifier, password });
  stop = startRealtimeBridge(accessToken, () => handlers);
  await until(() => realtime().connectionState === "connected" && useClientSettings.getState().ready);
  return accessToken;
}

beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  const { setTimeout: later } = systemClock;
  jest.spyOn(systemClock, "setTimeout").mockImplementation((job, ms) => later(job, ms / 50));
  server = await startServer();
  Object.assign(env, { apiBaseUrl: server.url, webSocketUrl: server.wsUrl });
  account = server.control.createAccount();
});
afterEach(async () => {
  stop();
  // Behind the pull that every connection begins.
  await enqueueCompanionSync("manual_pull", async () => undefined);
});
afterAll(() => server.close());

test("a lost connection comes back, and no being stays typing for ever", async () => {
  await connect();
  realtime().setChatUI("10", { typing: true });
  usePhoneTypingState.getState().applyEvent({ being_id: "2", active: true, state_id: "s" });
  const hellos = () => server.control.received("hello", "").length;
  const before = hellos();
  server.control.closeSockets(account.userId);
  await until(() => hellos() > before && realtime().connectionState === "connected");
  await until(() => !realtime().uiByChatId["10"] && !usePhoneTypingState.getState().byBeingId["2"]);
});

test("an error that doesn't say whether the message was stored gives its text back only when it wasn't", async () => {
  await connect();
  const { setPending, preparingRequestIds } = useChatDraftStore.getState();
  await setPending("chat:1:10", { requestId: "r1", text: "Hello", beingId: "2", chatId: "10" });
  preparingRequestIds.clear();
  const error = { type: "error", code: "LLM-MODEL-001", request_target: "chat", request_id: "r1", chat_id: "10" };
  server.control.send(account.userId, error);
  await until(() => !useChatDraftStore.getState().pending["chat:1:10"]);
  expect(server.control.received("chat_request_status")).toHaveLength(1);
  expect(useChatDraftStore.getState().drafts["chat:1:10"]).toBe("Hello");
});

test("an expired token and a second sign-in each end the session once, for their own reason", async () => {
  const ended: string[] = [];
  const handlers = {
    onUnauthenticated: () => ended.push("expired"),
    onSessionReplaced: () => ended.push("replaced"),
  };
  await connect(handlers);
  server.control.expireTokens(account.userId);
  server.control.closeSockets(account.userId);
  await until(() => ended.length > 0);
  stop();

  await connect(handlers);
  const other = await getCompanionClient().login({ identifier: account.email, password: account.password });
  const otherDevice = new WebSocket(server.wsUrl);
  const content = { type: "hello", access_token: other.accessToken };
  otherDevice.onopen = () => otherDevice.send(JSON.stringify({ type: "protocol", content }));
  await until(() => ended.length > 1);
  otherDevice.close();
  expect(ended).toEqual(["expired", "replaced"]);
  expect(realtime().connectionState).toBe("closed");
});

test("a notification shows once, whatever becomes of the connection, and is acknowledged when it was seen", async () => {
  await connect();
  server.control.notify(account.userId, "Maintenance", "Tonight at two");
  await until(() => feedback.getSnapshot().entry);
  const acknowledged = () => server.control.received("AcknowledgeNotifications").length;
  expect(acknowledged()).toBe(0);
  stop();
  await connect();
  feedback.attachHost({}, 0);
  act(() => feedback.dismiss(feedback.getSnapshot().entry!.id));
  await until(() => acknowledged() === 1);
  expect(feedback.getSnapshot().entry).toBeUndefined();
});

test("2,000 pieces of a reply cost one write a frame, and the last is always there", () => {
  const frames: (() => void)[] = [];
  jest.spyOn(systemClock, "requestFrame").mockImplementation((job) => frames.push(() => job(0)));
  const written: string[] = [];
  const buffer = createStreamBuffer(({ text }) => written.push(text));
  for (let piece = 1; piece <= 2_000; piece++) {
    buffer.add({ chat_id: "10", request_id: "r1", text: `${piece}`, done: piece === 2_000 } as AssistantStream);
    if (piece % 500 === 0) frames.splice(0).forEach((draw) => draw());
  }
  expect(written).toEqual(["500", "1000", "1500", "2000"]);
});
