/*
 * Checks when observeQuery calls its listener and what it passes on, using the app's own
 * companionDatabase, which is emptied before each test. Results arrive some time after a write has
 * ended, so the write helper waits after each change; without the pause, expectations could run
 * too early. Each test stops its observers, as they would otherwise go on reading during the next
 * one.
 */
import { desc, eq, inArray } from "drizzle-orm";
import { observeQuery } from "./observe";
import { beings, chats, type ChatModel } from "./schema";
import { companionDatabase, type ChangeSet } from "./index";

const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
const write = async (changes: ChangeSet) => {
  await companionDatabase.write((writer) => writer.applyChanges(changes));
  await settle();
};
/**
 * The being's id is fixed, so a test of the inner query can make being "1" the current one.
 */
const chat = (id: string, updated_at: number, title = "") => ({ id, updated_at, title, being_id: "1" });

beforeEach(() => companionDatabase.write((writer) => writer.reset()));

test("gives the whole result at once, then only when rows enter, leave, move or change in a named column", async () => {
  await write({ chats: { created: [chat("1", 10), chat("2", 20)] } });
  const query = companionDatabase.db.select().from(chats).orderBy(desc(chats.updatedAt));
  const plain: string[] = [];
  const titled: string[] = [];
  const stops = [
    observeQuery(query, (rows) => plain.push(rows.map(({ id }) => id).join())),
    observeQuery(query, (rows) => titled.push(rows.map(({ id, title }) => id + title).join()), { columns: ["title"] }),
  ];
  await settle();
  // Changes only the title, which the observer with a named column hears of and the plain one
  // doesn't.
  await write({ chats: { updated: [chat("1", 10, "a")] } });
  // The time changes but the order stays 2, 1, so neither is called.
  await write({ chats: { updated: [chat("2", 21, "")] } });
  // With 30 against 21, chat "1" moves to the front, and both are called.
  await write({ chats: { updated: [chat("1", 30, "a")] } });
  // The query doesn't read this table.
  await write({ beings: { created: [{ id: "9" }] } });
  // One chat enters and another leaves in the same change set, which makes a single call.
  await write({ chats: { created: [chat("3", 5)], deleted: ["2"] } });
  expect(plain).toEqual(["2,1", "1,2", "1,3"]);
  expect(titled).toEqual(["2,1", "2,1a", "1a,2", "1a,3"]);

  for (const stop of stops) stop();
  await write({ chats: { deleted: ["1"] } });
  expect([plain.length, titled.length]).toEqual([3, 4]);
});

test("unchanged rows keep their objects", async () => {
  await write({ chats: { created: [chat("1", 10), chat("2", 20)] } });
  const results: ChatModel[][] = [];
  const query = companionDatabase.db.select().from(chats).orderBy(chats.id);
  const stop = observeQuery(query, (rows) => results.push(rows), { columns: ["title"] });
  await settle();
  // Both chats are written, but the second with the values it had. toBe compares identity, so an
  // equal copy of that row wouldn't pass.
  await write({ chats: { updated: [chat("1", 10, "new"), chat("2", 20)] } });
  stop();
  expect(results[1]![0]).not.toBe(results[0]![0]);
  expect(results[1]![1]).toBe(results[0]![1]);
});

test("a query is read again when a table of its inner query changes", async () => {
  await write({ chats: { created: [chat("1", 10)] } });
  const current = companionDatabase.db.select({ id: beings.id }).from(beings).where(eq(beings.isCurrent, true));
  const results: number[] = [];
  const query = companionDatabase.db.select().from(chats).where(inArray(chats.beingId, current));
  const stop = observeQuery(query, (rows) => results.push(rows.length));
  await settle();
  // No chat is written here. The result grows from 0 to 1 only because the being that the inner
  // query looks for now exists.
  await write({ beings: { created: [{ id: "1", is_current: true }] } });
  stop();
  expect(results).toEqual([0, 1]);
});

test("a failed read is reported and the next change tries again", async () => {
  const failures: unknown[] = [];
  const results: number[] = [];
  const query = companionDatabase.db.select().from(chats);
  let offline = true;
  // Passes the real query's SQL on, so the tables to watch are known even though the first read
  // fails.
  const flaky = {
    toSQL: () => query.toSQL(),
    execute: async () => {
      if (offline) throw new Error("disk error");
      return query.execute();
    },
  };
  const stop = observeQuery(flaky, (rows) => results.push(rows.length), { onError: (error) => failures.push(error) });
  await settle();
  offline = false;
  await write({ chats: { created: [chat("1", 1)] } });
  stop();
  // The first read gives one failure and no result; the write then leads to a read that finds one
  // chat.
  expect([failures.length, results]).toEqual([1, [1]]);
});
