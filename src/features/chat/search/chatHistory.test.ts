import { historySearchPreview } from "@/conversation/search/historySearch";
import { companionDatabase } from "@/data/database";
import { readChatHistory, searchChatHistory } from "./chatHistory";

const chat = (chatId: string, title = "") => ({ beingId: "mira", chatId, title, beingName: "Mira" });

beforeEach(() => companionDatabase.write((writer) => writer.reset()));

const say = (lines: Record<string, Record<string, string>>) =>
  companionDatabase.write((writer) => {
    const created = Object.entries(lines).map(([id, line]) => {
      return { id, being_id: "mira", chat_id: "1", role: "user", text: "Tea at five", ...line };
    });
    return writer.applyChanges({ messages: { created } });
  });

test("matches come by chat, newest first, exactly as written", async () => {
  await say({
    9: {},
    10: { role: "assistant", text: "100% Tea" },
    11: { chat_id: "2" },
    12: { text: "tea at five" },
    13: { text: "Tea  at five" },
    14: { being_id: "noa" },
    15: { role: "system" },
    16: { chat_id: "hidden" },
  });
  const find = async (keyword: string) =>
    (
      await searchChatHistory("mira", keyword, [chat("1"), chat("2", "Plans"), { ...chat("hidden"), beingId: "noa" }])
    ).map(({ title, matches }) => [title, ...matches.map(({ messageId }) => messageId)].join(" "));
  expect(await find("Tea")).toEqual(["Mira 13 10 9", "Plans 11"]);
  expect(await find("Tea at five")).toEqual(["Plans 11", "Mira 9"]);
  expect(await find("0% T")).toEqual(["Mira 10"]);
  expect(await find("%")).toEqual(["Mira 10"]);
  expect(await find("T_a")).toEqual([]);
});

test("of thousands of matches, the chats with the newest ones come first, whole, and the others follow them", async () => {
  const long = `${"🐚 ".repeat(300)}Tea at five${", or six".repeat(50)}`;
  const lines = Array.from({ length: 2_200 }, (_, place) => {
    const isIn1 = place === 0 || place >= 2_160;
    return [100 + place, { chat_id: isIn1 ? "1" : "2", text: place === 0 ? long : "Tea at five" }] as const;
  });
  await say(Object.fromEntries(lines));
  const showFirst = jest.fn();
  const groups = await searchChatHistory("mira", "Tea", [chat("1"), chat("2")], showFirst);
  expect(groups.map(({ chatId, matches }) => [chatId, new Set(matches.map((match) => match.messageId)).size])).toEqual([
    ["1", 41],
    ["2", 2_159],
  ]);
  expect(showFirst.mock.calls).toEqual([[groups.slice(0, 1)]]);
  expect(groups[0]!.matches.at(-1)!.preview).toBe(historySearchPreview(long, "Tea"));
});

test("a chat's history is in the order of its ids as numbers", async () => {
  await say({ 10: {}, 9: {}, 11: { role: "system" }, 12: { chat_id: "2" } });
  expect((await readChatHistory("mira", "1")).map(({ id }) => id)).toEqual(["9", "10"]);
});
