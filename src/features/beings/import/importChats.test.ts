import { applyClientSettings } from "@/core/settings/clientSettings";
import { companionDatabase } from "@/data/database";
import { chats } from "@/data/database/schema";
import { env } from "@/platform/env";
import { useAppStore } from "@/session/store";
import { startServer, type TestServer } from "../../../../server";
import { importChats } from "./importChats";

let server: TestServer;
beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  env.apiBaseUrl = server.url;
});
afterAll(() => server.close());

const said = (sender: string, text: string) => ({ sender, text, created_at: "2023-11-14T22:13:20Z" });
const exported = [
  { name: "Dinner", chat_messages: [said("human", "What shall I cook?"), said("assistant", "Lentils.")] },
  { name: "Lisbon", chat_messages: [said("human", "Which tram?")] },
];
const request = {
  fileName: "conversations.json",
  content: new TextEncoder().encode(JSON.stringify(exported)),
  beingName: "Mira",
  selectedConversationIndexes: [0, 1],
};

test("chats whose import was answered into the void are there once, however often the user tries", async () => {
  const account = server.control.createAccount();
  await useAppStore.getState().logout();
  await useAppStore.getState().login(account.email, account.password);
  applyClientSettings({ mode: "snapshot", revision: "1", items: { contentModeration: { enabled: true, rules: [] } } });

  // The server imports the chats, but its answer gets lost and the connection stays down for a while.
  server.control.fault({ at: "ImportChatHistory", does: "lose_answer" });
  server.control.fault({ at: "PullSync", does: "refuse", code: "unavailable" });
  await expect(importChats(request, ["Dinner", "Lisbon"])).rejects.toThrow();

  const answer = { being: { name: "Mira" }, importedChatCount: 2, importedMessageCount: 3 };
  expect(await importChats(request, ["Dinner", "Lisbon"])).toMatchObject(answer);
  expect(await companionDatabase.db.$count(chats)).toBe(2);
  expect(server.control.received("ImportChatHistory")).toHaveLength(1);
});
