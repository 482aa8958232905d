import { getCompanionClient } from "@/core/rpc/client";
import { syncCompanion } from "@/data/sync/pullSync";
import { env } from "@/platform/env";
import { setSession } from "@/session/state";
import { startServer, type TestServer } from "../../../../server";
import { markLocalChatSeen } from "./seenMark";

let server: TestServer;
beforeAll(async () => {
  for (const level of ["info", "error"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  env.apiBaseUrl = server.url;
});
afterAll(() => server.close());

test("what was seen is told once, however often the chat looks", async () => {
  const { email: identifier, password, userId } = server.control.createAccount();
  const { id: beingId } = server.control.addBeing(userId);
  const chat = server.control.addChat(userId, beingId, ["Hello", "Hi!"], { last_seen_message_id: 0 });
  const { accessToken } = await getCompanionClient().login({ identifier, password });
  setSession({ authPhase: "authenticated", accessToken });
  await syncCompanion(accessToken);
  await Promise.all([markLocalChatSeen(chat.id, accessToken), markLocalChatSeen(chat.id, accessToken)]);
  expect(server.control.received("MarkChatSeen")).toMatchObject([
    { content: { lastSeenMessageId: chat.messageIds[1] } },
  ]);
});
