import { useClientSettings } from "@/core/settings/clientSettings";
import { until } from "@/core/shared/waiting.testing";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { useAppStore } from "@/session/store";
import { startServer, type TestServer } from "../../../../server";
import { startChatApp } from "./chatApp.testing";

const session = useAppStore.getState;
const realtime = useCompanionRealtimeStore.getState;
let server: TestServer;
let app: Awaited<ReturnType<typeof startChatApp>>;

beforeAll(async () => {
  // Silenced for good instead of with a spy: the killed app may still log after the test has ended.
  for (const level of ["info", "warn", "error"] as const) console[level] = () => undefined;
  server = await startServer();
});
afterAll(() => {
  app.kill();
  return server.close();
});

test("nobody notices that the session is renewed, and the next connection says hello with the new token", async () => {
  const account = server.control.createAccount();
  const { id: beingId } = server.control.addBeing(account.userId);
  const { id: chatId } = server.control.addChat(account.userId, beingId, ["Hello", "Hi!"]);
  const frames = jest.spyOn(WebSocket.prototype, "send").mock.calls;
  const tokens = () => frames.flatMap(([frame]) => JSON.parse(String(frame)).content.access_token ?? []);
  app = await startChatApp({ server, account, beingId, chatIds: [chatId] });
  await until(() => realtime().connectionState === "connected" && useClientSettings.getState().ready);

  const lost: string[] = [];
  const stopWatching = [
    useCompanionRealtimeStore.subscribe(({ sendEvent, connectionState, streamByChatId }, before) => {
      if (!sendEvent || connectionState !== "connected") lost.push("connection");
      if (before.streamByChatId[chatId]?.done === false && !streamByChatId[chatId]) lost.push("words");
    }),
    useClientSettings.subscribe(({ ready }) => ready || lost.push("settings")),
  ];
  const text = "word ".repeat(40).trim();
  server.control.script(account.userId, { text, pace: 10 });
  await app.write(chatId, "Tell me", () => undefined);
  await until(() => realtime().streamByChatId[chatId]?.text);
  const firstToken = session().accessToken;
  await session().refreshAuthSession();
  expect(session().accessToken).not.toBe(firstToken);
  expect(realtime().streamByChatId[chatId]).toMatchObject({ done: false });
  await until(() => app.isAtRest());
  expect(server.control.records(account.userId, "messages").at(-1)?.text).toBe(text);
  expect(lost).toEqual([]);
  stopWatching.forEach((stop) => stop());

  // The server may close a connection whose token has expired. The app already has the next token.
  const { accessToken } = session();
  server.control.closeSockets(account.userId, 1008, "unauthenticated");
  await until(() => tokens().length === 2 && app.isAtRest());
  expect(tokens()).toEqual([firstToken, accessToken]);
  expect(session().accessToken).toBe(accessToken);

  // After a long sleep the connection and the token are both gone.
  realtime().setFailedDraft("elsewhere", "Precious");
  const expired = tokens();
  server.control.expireTokens(account.userId);
  server.control.closeSockets(account.userId);
  await until(() => !expired.includes(tokens().at(-1)) && app.isAtRest());
  expect(realtime().failedDraftByChatId).toEqual({ elsewhere: "Precious" });
});
