/*
 * Runs the queue, flush, load and clear of the chat resume store against the key-value storage.
 * Delays set through `platformFaults` make reads and writes overlap, so that the order of their
 * results can be checked. Other cases put text into the storage directly, to test the move from
 * the earlier format and the handling of unusable data.
 */
import { wait } from "@/core/shared/waiting.testing";
import { platformFaults } from "@/platform/faults";
import { keyValue } from "@/platform/keyValue";
import {
  clearChatResumeSnapshot,
  flushChatResumeSnapshot,
  loadChatResumeSnapshot,
  loadChatScrollPosition,
  queueChatResumeSnapshot,
  type ChatResumeEntry,
} from "./chatResume";

const KEY = "ostrel_app_chat_resume_v2";
const EARLIER_KEY = "ostrel_app_chat_resume_v1";
const latest = { kind: "latest" } as const;
const anchor = { kind: "anchor", messageId: "5", newestMessageId: "9", offsetY: 40 } as const;
const privateChat = (userId: string, chatId: string): ChatResumeEntry => ({
  version: 2,
  userId,
  target: { kind: "private", beingId: "2", chatId, position: latest },
});

// The store keeps its state in module variables, which outlive a test. The clear resets them along
// with both storage keys.
beforeEach(() => clearChatResumeSnapshot());
afterEach(() => platformFaults.reset());

test("a burst of reports is written once, with the last place", async () => {
  const written = jest.spyOn(keyValue, "set");
  for (const chatId of ["10", "11", "12"]) queueChatResumeSnapshot(privateChat("1", chatId));
  await flushChatResumeSnapshot();
  // The first flush has taken all three entries, so this one finds an empty queue and must not
  // write.
  await flushChatResumeSnapshot();
  expect(written).toHaveBeenCalledTimes(1);
  expect(await loadChatResumeSnapshot("1")).toEqual(privateChat("1", "12"));
  expect(await loadChatResumeSnapshot("2")).toBeNull();
});

test("a place isn't written over a newer one, however slowly the device answers", async () => {
  platformFaults.delay("keyValue.get", 20);
  const report = (chatId: string) => {
    queueChatResumeSnapshot(privateChat("1", chatId));
    return flushChatResumeSnapshot();
  };
  const earlier = [report("10"), report("11")];
  // By now the first write has read the stored entries, and the second is still reading them.
  await wait(60);
  await Promise.all([...earlier, report("12")]);
  expect(await keyValue.get(KEY)).toContain('"chatId":"12"');
  expect(await loadChatResumeSnapshot("1")).toEqual(privateChat("1", "12"));
});

test("a clear can't be overtaken by a write that began before it", async () => {
  platformFaults.delay("keyValue", 10);
  queueChatResumeSnapshot(privateChat("1", "10"));
  const writing = flushChatResumeSnapshot();
  // The stored entries take 10 to read, so after 5 the write is still waiting for them when the
  // clear comes.
  await wait(5);
  await clearChatResumeSnapshot();
  await writing;
  expect(await keyValue.get(KEY)).toBeNull();
  expect(await loadChatResumeSnapshot()).toBeNull();
});

test("what an earlier version stored moves over with its reading position", async () => {
  const target = { kind: "private", beingId: "2", chatId: "10", position: anchor };
  await keyValue.set(EARLIER_KEY, JSON.stringify({ version: 1, userId: "1", target }));
  // Asking for a position is enough to start the move; no report or flush is needed.
  expect(await loadChatScrollPosition("1", "10")).toEqual(anchor);
  expect(await keyValue.get(EARLIER_KEY)).toBeNull();
  expect(await keyValue.get(KEY)).toContain('"offsetY":40');
});

// A `null` in the second column means that the whole snapshot is refused: broken JSON, another
// user's data, a home without its being. `undefined` means that the place survives and only the
// bad position, here with an offset of -1, is dropped.
test.each([
  ["{cut", null],
  [{ version: 2, userId: "9", target: { kind: "phone" } }, null],
  [{ version: 2, userId: "1", target: { kind: "home" } }, null],
  [{ version: 2, userId: "1", target: { kind: "phone" }, positions: { "10": { ...anchor, offsetY: -1 } } }, undefined],
])("damaged or foreign: %j", async (stored, position) => {
  await keyValue.set(KEY, typeof stored === "string" ? stored : JSON.stringify(stored));
  const place = await loadChatResumeSnapshot("1");
  if (position === null) expect(place).toBeNull();
  else expect([place?.target.kind, await loadChatScrollPosition("1", "10")]).toEqual(["phone", null]);
});
