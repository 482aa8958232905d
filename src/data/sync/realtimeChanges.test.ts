/*
 * Runs pushed change sets through `applyCompanionRealtimeChanges` on the local database, then
 * looks at what came of them: the rows left, the attachments handed over for deletion, the
 * messages returned for announcing and the applied revision. The database is emptied before each
 * test, so revisions count from 0 again. Most tests send their sets through `push`, which joins
 * them to the stored revision; those about order, gaps and sessions write the revisions
 * themselves.
 */
import { startNewSession } from "@/core/sessionGuard";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { beings, beingStickers, chats, messages, phoneModeMessages, phoneStickers } from "@/data/database/schema";
import { deleteLocalAttachments } from "@/data/media/attachments";
import { startContentServer } from "@/data/media/contentServer.testing";
import { beingChatBackgroundCache } from "@/data/media/imageCaches";
import { usePhoneOutputState } from "@/data/realtime/phoneOutputState";
import { applyCompanionRealtimeChanges } from "./pullSync";
import { getAppliedRevision } from "./revision";

// Deletes nothing: the mock only records the attachments it is given, and `deletedFiles` reads
// them back from its calls.
jest.mock("@/data/media/attachments", () => ({ deleteLocalAttachments: jest.fn(async () => undefined) }));

/**
 * Both ids are the same, so a test can name a file by one word and find that word again in
 * `deletedFiles`.
 */
const attachment = (id: string) => ({ id, client_attachment_id: id, file_name: `${id}.png` });
const aMessage = (id: string, being_id: string, ...files: string[]) => ({
  id,
  being_id,
  role: "user",
  attachments_json: JSON.stringify(files.map(attachment)),
});
/**
 * Unlike a chat message with its list, this holds a single attachment inside the payload. Without
 * `file` the key is missing from the JSON, as `JSON.stringify` drops undefined values.
 */
const aPhoneImage = (id: string, being_id: string, file?: string, withdrawn = false) => ({
  id,
  being_id,
  kind: "image_message",
  payload_json: JSON.stringify({ withdrawn, attachment: file && attachment(file) }),
});

/** Applies the next pushed change set, as the server sends it. */
async function push(changes: JsonRecord) {
  // Pushes must be awaited one after another: two at once would read the same revision here, and
  // both would claim to be the next step.
  const from_revision = await getAppliedRevision();
  return applyCompanionRealtimeChanges("", { from_revision, revision: from_revision + 1, ...changes });
}

/**
 * Collects over all calls since the last `mockClear`. Sorting makes the order of deletion
 * irrelevant, but duplicates stay in, so a file deleted twice would fail a test.
 */
async function deletedFiles(): Promise<string[]> {
  const lists = jest.mocked(deleteLocalAttachments).mock.calls.map(([list]) => list);
  return lists.flatMap((list) => list.map((file) => file.client_attachment_id)).sort();
}

/**
 * Only the `id` column is read, which is why other tables can be cast to the type of `chats`.
 */
const idsOf = async (table: typeof chats) =>
  (await companionDatabase.db.select({ id: table.id }).from(table)).map(({ id }) => id).sort();

// Without `mockClear`, files deleted in one test would count in the next one; it keeps the mocked
// implementation.
beforeEach(async () => {
  for (const level of ["info", "error"] as const) jest.spyOn(console, level).mockImplementation();
  jest.mocked(deleteLocalAttachments).mockClear();
  await companionDatabase.write((writer) => writer.reset());
});

// The second push deletes being 1 and also brings new rows for it. Neither the stored nor the
// arriving ones may remain, while being 2 keeps its rows, and so does phone sticker 40, which
// names no being.
test("a deleted being takes along all that belongs to it, stored or just arriving, and its files", async () => {
  await push({
    beings: { created: [{ id: "1" }, { id: "2" }] },
    chats: {
      created: [
        { id: "10", being_id: "1" },
        { id: "20", being_id: "2" },
      ],
    },
    messages: { created: [aMessage("100", "1", "stored"), aMessage("200", "2", "other")] },
    phone_mode_messages: { created: [aPhoneImage("101", "1", "phone"), aPhoneImage("201", "2", "other phone")] },
    being_stickers: { created: [{ id: "30", being_id: "1" }] },
    phone_stickers: { created: [{ id: "40" }] },
  });
  // This state lives outside the database, so the deletion has to clear it separately; the last
  // expectation checks that.
  usePhoneOutputState.getState().applyEvent({ being_id: "1", active: true, state_id: "s", text: "Painting" });
  await push({
    beings: { deleted: ["1"] },
    chats: {
      updated: [
        { id: "10", being_id: "1" },
        { id: "11", being_id: "1" },
      ],
    },
    messages: { created: [aMessage("102", "1", "arriving")] },
    phone_mode_messages: { updated: [aPhoneImage("103", "1", "arriving phone")] },
    being_stickers: { updated: [{ id: "31", being_id: "1" }] },
  });
  const tables = [beings, chats, messages, phoneModeMessages, beingStickers, phoneStickers] as (typeof chats)[];
  expect(await Promise.all(tables.map(idsOf))).toEqual([["2"], ["20"], ["200"], ["201"], [], ["40"]]);
  // The two arriving files are listed although their messages were never stored before this push.
  expect(await deletedFiles()).toEqual(["arriving", "arriving phone", "phone", "stored"]);
  expect(usePhoneOutputState.getState().byBeingId).toEqual({});
});

// "moved" stays because message 2 names it in the same push that deletes message 1. Of the phone
// images, "a" goes as its message is withdrawn and no longer names it, "b" stays as its withdrawn
// message still does, and "c" stays as its message was changed but not withdrawn.
test("files go with their deleted or withdrawn message, unless another message still names them", async () => {
  await push({
    messages: { created: [aMessage("1", "1", "gone", "moved")] },
    phone_mode_messages: { created: ["a", "b", "c"].map((file, index) => aPhoneImage(String(index), "1", file)) },
  });
  await push({
    messages: { deleted: ["1"], created: [aMessage("2", "1", "moved")] },
    phone_mode_messages: {
      updated: [aPhoneImage("0", "1", undefined, true), aPhoneImage("1", "1", "b", true), aPhoneImage("2", "1", "new")],
    },
  });
  expect(await deletedFiles()).toEqual(["a", "gone"]);
});

// The payload "{" is not valid JSON, yet the message can be stored and deleted again. In the same
// push, the null entry and the being without an id are skipped, being 1 is stored and the revision
// still moves on to 2.
test("a phone message with unreadable content doesn't hold up the rest", async () => {
  await push({
    phone_mode_messages: { created: [{ id: "1", being_id: "1", kind: "voice_message", payload_json: "{" }] },
  });
  await push({ phone_mode_messages: { deleted: ["1"] }, beings: { created: [{ id: "1" }, null, { name: "no id" }] } });
  expect(await idsOf(beings as unknown as typeof chats)).toEqual(["1"]);
  expect(await getAppliedRevision()).toBe(2);
});

// Announced are 1, the sticker 3 despite its empty text, and 7, whose client id starts with
// "behavior:". Left out are the blank 2, the version 2 message 4, the user's own 6 and the plain
// answer 8.
test("new messages of a being are announced once", async () => {
  const phone = (id: string, text: string, more: JsonRecord = {}) => ({ id, role: "assistant", text, ...more });
  const behavior = { client_message_id: "behavior:1", chat_id: "5" };
  const first = {
    phone_mode_messages: {
      created: [phone("1", "Hi"), phone("2", "  "), phone("4", "new format", { version: 2 })],
      updated: [phone("3", "", { kind: "sticker_message" }), phone("6", "mine", { role: "user" })],
    },
    messages: { created: [phone("7", "Thought of you", behavior), phone("8", "an answer")] },
  };
  expect(await push(first)).toMatchObject([
    { id: "1", text: "Hi", kind: "" },
    { id: "3", kind: "sticker_message" },
    { id: "7", chat_id: "5" },
  ]);
  // The set carries a new revision, so it is applied, but its messages are already stored and none
  // counts as new.
  expect(await push({ phone_mode_messages: first.phone_mode_messages })).toEqual([]);
});

// With revision 1 applied, `late` ends at 1 and brings nothing new, while `gap` starts at 5 and
// would skip what lies between. Both give an empty list and leave rows and revision alone.
test("changes that are known, or that don't join what is stored, are not applied", async () => {
  await push({ chats: { created: [{ id: "1" }] } });
  const late = { from_revision: 0, revision: 1, chats: { created: [{ id: "2" }] } };
  const gap = { from_revision: 5, revision: 9, chats: { created: [{ id: "3" }] } };
  expect([await applyCompanionRealtimeChanges("", late), await applyCompanionRealtimeChanges("", gap)]).toEqual([
    [],
    [],
  ]);
  expect([await idsOf(chats), await getAppliedRevision()]).toEqual([["1"], 1]);
});

// Being 1 is created, deleted and created again. Its message 10 must still vanish with the
// deletion in the middle, though the being itself is there at the end.
test("changes that wait for their turn are applied together, as if one by one", async () => {
  const phone = (id: string) => ({ id, role: "assistant", text: `Message ${id}` });
  const pushes: JsonRecord[] = [
    { beings: { created: [{ id: "1" }] }, messages: { created: [aMessage("10", "1", "first")] } },
    { beings: { deleted: ["1"] }, phone_mode_messages: { created: [phone("20"), phone("21")] } },
    { beings: { created: [{ id: "1" }] }, phone_mode_messages: { updated: [phone("21")], deleted: ["20"] } },
  ];
  // All four calls start before any is awaited, so they queue up. Place 1 occurs twice, as a
  // repeated push that must change nothing.
  const results = await Promise.all(
    [0, 1, 1, 2].map((place) =>
      applyCompanionRealtimeChanges("", { from_revision: place, revision: place + 1, ...pushes[place] }),
    ),
  );
  // The first call returns the announcements for the whole batch. Message 20 is missing as a later
  // set deletes it, and 21 appears once although it was both created and updated.
  expect(results).toMatchObject([[{ id: "21" }], [], [], []]);
  const tables = [beings, messages, phoneModeMessages] as unknown as (typeof chats)[];
  expect(await Promise.all(tables.map(idsOf))).toEqual([["1"], [], ["21"]]);
  expect([await deletedFiles(), await getAppliedRevision()]).toEqual([["first"], 3]);
});

// The call is made while the old session runs and awaited only after the new one has started, so
// the rejection must come before any row or revision is written.
test("changes of an ended session are not written", async () => {
  const changes = { from_revision: 0, revision: 1, chats: { created: [{ id: "1" }] } };
  const late = applyCompanionRealtimeChanges("", changes);
  startNewSession();
  await expect(late).rejects.toThrow("session_ended");
  expect([await idsOf(chats), await getAppliedRevision()]).toEqual([[], 0]);
});

test("new stickers wait behind a picture that the user looks at, and come one by one", async () => {
  const server = await startContentServer();
  // The held answer keeps the picture's download open, so the stickers have something to wait
  // behind.
  const release = server.hold();
  beingChatBackgroundCache.materialize("token", "sea").catch(() => undefined);
  await server.requested();
  const created = [{ id: "1" }, { id: "2" }, { id: "3" }];
  await applyCompanionRealtimeChanges("token", { from_revision: 0, revision: 1, phone_stickers: { created } });
  // That no request is made can't be awaited, so the test gives the stickers 50 ms in which they
  // could wrongly start.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(server.requests).toHaveLength(1);
  release();
  await server.requested(4);
  // Shortens an address to its collection and id: "/phone-stickers/content?id=1" would become
  // "/phone-stickers 1".
  const asked = server.requests.map(({ address }) => address.replace(/\/content\?\w+=/, " "));
  expect(asked).toEqual(
    ["being-chat-backgrounds sea", "phone-stickers 1", "phone-stickers 2", "phone-stickers 3"].map(
      (name) => `/${name}`,
    ),
  );
  server.close();
});
