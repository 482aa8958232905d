import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";
import { chatGroup, chatHasUnreadReply, currentBeing, startOfToday } from "./listedChats";

const HOUR = 3_600_000;
const midnight = startOfToday(new Date(2026, 11, 22, 18, 40));

test("today begins at the device's midnight", () => {
  expect(new Date(midnight)).toEqual(new Date(2026, 11, 22, 0, 0, 0, 0));
});

test.each([
  [30 * HOUR, "today"],
  [0, "today"],
  [-1, "yesterday"],
  [-24 * HOUR, "yesterday"],
  [-24 * HOUR - 1, "pastSevenDays"],
  [-7 * 24 * HOUR, "pastSevenDays"],
  [-7 * 24 * HOUR - 1, "earlier"],
])("a chat last used %d ms from midnight belongs to %s", (distance, group) => {
  expect(chatGroup({ lastInteractionAt: midnight + distance }, midnight)).toBe(group);
});

const unread = {
  chatId: "7",
  beingId: "mira",
  unreadCount: 1,
  previewRole: "assistant",
  lastSeenMessageId: 40,
  previewClientMessageId: "",
} as ChatSummary;

test.each([
  ["a reply after what was seen", {}, true],
  ["nothing new", { unreadCount: 0 }, false],
  ["the user's own words", { previewRole: "user" }, false],
  ["the chat on screen", { chatId: "8" }, false],
  ["a chat never opened", { lastSeenMessageId: 0 }, false],
  [
    "a chat never opened in which the being spoke up",
    { lastSeenMessageId: 0, previewClientMessageId: "behavior:3" },
    true,
  ],
])("unread mark for %s", (_case, changes, marked) => {
  expect(chatHasUnreadReply({ ...unread, ...changes }, "8")).toBe(marked);
});

test("the current being is the chosen one, else the chat's, else the flagged one, else the first", () => {
  const being = (beingId: string, isCurrent = false) => ({ beingId, isCurrent }) as BeingIdentity;
  const beings = [being("lin"), being("mira"), being("aurelia", true)];
  const chosen = (beingId: string | null, chatId: string | null, among = beings) =>
    currentBeing(among, [unread], beingId, chatId)?.beingId;
  expect(chosen("lin", "7")).toBe("lin");
  expect(chosen("deleted", "7")).toBe("mira");
  expect(chosen(null, "gone")).toBe("aurelia");
  expect(chosen(null, null, [being("lin"), being("mira")])).toBe("lin");
  expect(chosen(null, null, [])).toBeUndefined();
});
