/*
 * Runs the messages window against the companion database, mostly through the useLocalMessages
 * hook and once through openMessagesWindow directly. A test writes rows, waits until the list
 * shows the expected range, then writes again, asks for older messages or changes the hook's
 * props. Ids are decimal numbers and give the order, so 32-61 (30) says exactly which rows are in
 * view. The last tests only parse attachment JSON.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase, type CollectionChanges } from "@/data/database";
import { observedQueriesSettled } from "@/data/database/observe";
import { parseChatAttachments } from "./chatMessage";
import { openMessagesWindow, useLocalMessages } from "./messages";

const apply = (messages: Partial<CollectionChanges>) =>
  companionDatabase.write((writer) => writer.applyChanges({ messages }));
const aMessage = (id: number, changes: JsonRecord = {}) => ({
  id: String(id),
  chat_id: "c",
  role: "user",
  text: `text ${id}`,
  ...changes,
});
/** Messages with the ids from `first` to `last`. */
const fill = (first: number, last: number) =>
  apply({ created: Array.from({ length: last - first + 1 }, (_, index) => aMessage(first + index)) });

/**
 * A draw with the old list under new props is over before waitFor could catch it. A test therefore
 * empties draws, rerenders and looks at draws[0], the first draw with the new props.
 */
async function openChat(chatId = "c", anchor?: string) {
  /** Whether the messages were ready, draw by draw. */
  const draws: boolean[] = [];
  const { result, rerender } = await renderHook(
    (props: { chatId: string; anchor?: string }) => {
      const window = useLocalMessages(props.chatId, props.anchor);
      draws.push(window.messagesReady);
      return window;
    },
    { initialProps: { chatId, anchor } },
  );
  const range = () => {
    const ids = result.current.messages.map(({ id }) => id);
    return `${ids[0]}-${ids.at(-1)} (${ids.length})`;
  };
  /** Waits until the window shows these messages, oldest and newest. */
  const shows = (expected: string) =>
    waitFor(() => {
      expect(result.current.messagesReady).toBe(true);
      expect(range()).toBe(expected);
    });
  return { result, rerender, shows, draws };
}

beforeEach(() => companionDatabase.write((writer) => writer.reset()));

test("the window starts with the newest page and grows by pages", async () => {
  await fill(1, 61);
  const { result, shows, rerender, draws } = await openChat();
  // As text, 9 would be newer than 61.
  await shows("32-61 (30)");
  expect(result.current.hasOlderMessages).toBe(true);
  const loadOlder = (times: number) =>
    act(async () => {
      for (let time = 0; time < times; time++) result.current.loadOlderMessages();
    });
  // The second call must do nothing: the first one marks the content as having no older messages
  // until its page is there. So the limit goes from 30 to 60, not to 90.
  await loadOlder(2);
  await shows("2-61 (60)");
  await loadOlder(1);
  await shows("1-61 (61)");
  expect(result.current.hasOlderMessages).toBe(false);
  draws.length = 0;
  await rerender({ chatId: "empty" });
  await waitFor(() => expect(result.current.messagesReady).toBe(true));
  expect(result.current).toMatchObject({ messages: [], hasOlderMessages: false });
  expect(draws[0]).toBe(false);
  await rerender({ chatId: " " });
  expect(result.current.messagesReady).toBe(false);
});

test("what is in view stays in view while messages arrive, and only changed messages get new records", async () => {
  await fill(1, 40);
  const { result, shows } = await openChat();
  await shows("11-40 (30)");
  const before = result.current.messages;
  await fill(41, 42);
  await shows("11-42 (32)");
  // More than the window holds at once.
  await fill(43, 142);
  // Message 42 isn't among the 33 rows read, so the database counts the 100 newer ones, and the
  // limit becomes 32 + 100.
  await shows("11-142 (132)");
  expect(result.current.hasOlderMessages).toBe(true);
  await apply({ updated: [aMessage(12, { text: "edited" })], deleted: ["142"] });
  // The deleted 142 was the newest in view and has no position any more, so the limit stays at 132
  // and message 10 moves in at the old end.
  await shows("10-141 (132)");
  const after = result.current.messages;
  expect(after[1]).toBe(before[0]);
  expect(after[2]).toMatchObject({ id: "12", text: "edited" });
  expect(after[3]).toBe(before[2]);
});

test("a message that arrives just before an older page is asked for doesn't cost the page", async () => {
  await fill(1, 100);
  const { result, shows } = await openChat();
  await shows("71-100 (30)");
  await act(async () => {
    await fill(101, 101);
    result.current.loadOlderMessages();
  });
  // The page raises the limit from 30 to 60. The 30 in view and the new one fit into that, so 101
  // takes one of the places and the list begins at 42, not 41.
  await shows("42-101 (60)");
});

test.each([
  ["in the newest one's place", { created: [aMessage(31)], deleted: ["30"] }],
  ["by the page", { created: Array.from({ length: 60 }, (_, index) => aMessage(90 - index)) }],
])("once the queries have settled, the list holds messages that came %s", async (_case, changes) => {
  await fill(1, 30);
  let newest = "";
  const window = openMessagesWindow("c", ({ messages }) => (newest = messages.at(-1)!.id));
  window.restore("");
  await observedQueriesSettled();
  await apply(changes);
  await observedQueriesSettled();
  window.close();
  // In both cases created[0] has the largest id, 31 or 90. For 90, the limit must first grow from
  // 30 to 90 with a second query, and settling has to cover that one too.
  expect(newest).toBe(changes.created[0]!.id);
});

test("a restore anchor is in the first list, and a later change of the anchor keeps the window", async () => {
  await fill(1, 100);
  const { result, shows, rerender, draws } = await openChat("c", "55");
  // 45 messages are newer than 55, which is past the first page, so the limit becomes (1 + 1) * 30
  // = 60.
  await shows("41-100 (60)");
  await rerender({ chatId: "c", anchor: "" });
  await shows("41-100 (60)");
  draws.length = 0;
  await rerender({ chatId: "c", anchor: "999" });
  await waitFor(() => expect(result.current.restoreAnchorMissing).toBe(true));
  expect(draws[0]).toBe(false);
  await shows("41-100 (60)");
});

test("a reply that used memory anywhere in the chat fixes the memory setting", async () => {
  await fill(1, 40);
  const { result, shows } = await openChat();
  await shows("11-40 (30)");
  expect(result.current.memoryOffUnavailable).toBe(false);
  // Message 1 is outside the window, so the change can only come from the separate query over the
  // whole chat.
  await apply({ updated: [aMessage(1, { role: "assistant", memory_level: "low" })] });
  await waitFor(() => expect(result.current.memoryOffUnavailable).toBe(true));
  await apply({ created: [aMessage(41, { role: "system" })] });
  await waitFor(() => expect(result.current.messages.at(-1)).toMatchObject({ role: "assistant", memory_level: "off" }));
});

// A null entry empties the whole list, while a blank id costs only its own entry.
test.each([
  ["not JSON", "[{", []],
  ["no list", '{"id":"1"}', []],
  ["a list with a null", '[{"id":"1"},null]', []],
  ["blank ids are dropped", '[{"id":" "},{"id":7,"duration_ms":0}]', [{ id: "7", client_attachment_id: "server-7" }]],
  [
    "voice",
    '[{"id":"1","client_attachment_id":" c ","file_name":"a.m4a","mime_type":"audio/mp4","size":5,"duration_ms":"900"}]',
    [{ id: "1", client_attachment_id: "c", file_name: "a.m4a", mime_type: "audio/mp4", size: 5, duration_ms: 900 }],
  ],
])("attachments: %s", (_case, json, expected) => {
  expect(parseChatAttachments(json)).toMatchObject(expected);
  expect(parseChatAttachments(json)).toHaveLength(expected.length);
});
