/*
 * Runs the companion database against real SQLite files in the test device's folder and checks
 * what is stored, undone, erased, migrated or replaced. createCompanionDatabase opens its file
 * only at the first operation, so a test can prepare the file by name with store, and the next
 * query then triggers the migration or the replacement. shapeOf opens the same file through
 * connections of its own to compare tables and indexes. The tests share one counter for file
 * names, and some rebuild a name from its current value, so no other database may be created in
 * between.
 */
import { createHash } from "node:crypto";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { asc, desc, eq, sql } from "drizzle-orm";
import { files } from "@/platform/files";
import { openSqlDatabase, type SqlConnection } from "@/platform/sql";
import { killAtStatement } from "@/platform/sql.node";
import { testDevice } from "@/platform/testDevice.node";
import { beings, chats, companionDBSchema, idOrder, messages, tableNames, usedMemory } from "./schema";
import { createCompanionDatabase } from "./index";

let count = 0;
/**
 * Taken from the function's return type, as the database has no declared interface.
 */
type CompanionDatabase = ReturnType<typeof createCompanionDatabase>;
const newDatabase = () => createCompanionDatabase(`test-${++count}`);

// Covers how loosely typed server records become rows: values are converted to the column's type,
// and missing or null ones get the column's default.
test("a change set writes records whole, ignores unknown keys, and deletes", async () => {
  const database = newDatabase();
  // The nested Parameters dig the change set's type out of write's signature: the block that write
  // takes, the writer that the block takes, then what applyChanges takes.
  const write = (changes: Parameters<Parameters<Parameters<typeof database.write>[0]>[0]["applyChanges"]>[0]) =>
    database.write((writer) => writer.applyChanges(changes));

  // The odd key contains a quote and SQL of its own: put into a statement unchecked, it would end
  // the column list and drop the table. Being "2" is listed as updated though it isn't stored, and
  // must be inserted all the same. Deleting an unknown id is no error.
  await write({
    beings: {
      created: [{ id: "1", name: "Ada", is_current: true, updated_at: 5, 'x"); drop table beings; --': 1 }],
      updated: [{ id: "2", name: 7, description: null, updated_at: "12", chat_background_surface_transparency: 0 }],
    },
    chats: { created: [{ id: "3", title: 'it\'s \0"quoted" 👩‍🚀' }], deleted: ["unknown"] },
  });
  const [ada, other] = await database.db.select().from(beings).orderBy(asc(beings.id));
  expect(ada).toMatchObject({ name: "Ada", isCurrent: true, updatedAt: 5, status: "", chatBackgroundZoom: 1 });
  // This column has no default, so a missing value stays null, which differs from the 0 given for
  // the other being.
  expect(ada!.chatBackgroundSurfaceTransparency).toBeNull();
  expect(other).toMatchObject({ name: "7", description: "", updatedAt: 12, chatBackgroundSurfaceTransparency: 0 });
  // The NUL character is gone from the title, while quotes and the joined emoji are kept.
  expect(await database.db.select({ title: chats.title }).from(chats)).toEqual([{ title: 'it\'s "quoted" 👩‍🚀' }]);

  // An update replaces the whole record instead of merging into it: being "1" comes without a
  // name, so "Ada" gives way to the default "".
  await write({ beings: { updated: [{ id: "1", description: "new" }], deleted: ["2", "9"] } });
  expect(await database.db.select().from(beings)).toMatchObject([{ id: "1", name: "", description: "new" }]);
});

test("a failed write block leaves nothing, the next one runs, and readers see a block only when it ends", async () => {
  const database = newDatabase();
  const add = (id: string) => ({ chats: { created: [{ id }] } });
  // Not awaited, so that the second block is already queued when this one fails.
  const failed = database.write(async (writer) => {
    await writer.applyChanges(add("1"));
    await writer.setLocalValue("revision", "1");
    throw new Error("killed");
  });
  // Both counts matter: 1 inside shows that chat "1" was rolled back and that the block sees its
  // own chat "2"; 0 outside shows that the separate reader connection doesn't see rows before the
  // commit.
  const written = database.write(async (writer) => {
    await writer.applyChanges(add("2"));
    expect(await writer.db.$count(chats)).toBe(1);
    expect(await database.db.$count(chats)).toBe(0);
  });
  await expect(failed).rejects.toThrow("killed");
  await written;
  expect(await database.db.select({ id: chats.id }).from(chats)).toEqual([{ id: "2" }]);
  // Local values belong to the same transaction as the rows, so a stored revision can't get ahead
  // of the data it describes.
  expect(await database.getLocalValue("revision")).toBeUndefined();
});

test("a reset empties every table and the local values, also after the file is opened again", async () => {
  const database = newDatabase();
  await database.write(async (writer) => {
    // An id is enough for a row in each table, because the other columns fall back to their
    // defaults or null.
    await writer.applyChanges(Object.fromEntries(tableNames.map((table) => [table, { created: [{ id: "1" }] }])));
    await writer.setLocalValue("revision", "12");
  });
  // Closing forces the next operation to open the file again, so the "12" read below comes from
  // the disk and the reset works on a stored database.
  await database.close();
  expect(await database.getLocalValue("revision")).toBe("12");
  await database.write((writer) => writer.reset());
  for (const table of Object.values(companionDBSchema.tables)) expect(await database.db.$count(table)).toBe(0);
  expect(await database.getLocalValue("revision")).toBeUndefined();
});

test("after a reset the files hold nothing of the account, neither its latest words nor what it had deleted", async () => {
  const database = newDatabase();
  // Reads the main file and its write-ahead log, as recent writes may be in either. latin1 turns
  // each byte into one character, so binary content can be searched as text.
  const stored = () =>
    ["", "-wal"].map((suffix) => readFileSync(join(testDevice.folder, `test-${count}${suffix}`), "latin1"));
  // The texts have 16,000 and 19,000 characters, more than a page of the usual 4096 bytes holds,
  // so they spread over several pages.
  const created = ["kept", "deleted"].map((id) => ({ id, text: `the ${id} secret `.repeat(1000) }));
  await database.write((writer) => writer.applyChanges({ messages: { created } }));
  await database.write((writer) => writer.applyChanges({ messages: { deleted: ["deleted"] } }));
  expect(await database.db.$count(messages)).toBe(1);
  // Without this check the last one could pass merely because the text was never found in this
  // form.
  expect(stored().join()).toContain("secret");
  await database.write((writer) => writer.reset());
  // Deleting rows only frees their pages. compact is a call of its own after the reset, since
  // SQLite refuses a vacuum inside a transaction, and a write block is one.
  await database.compact();
  expect(stored().join()).not.toContain("secret");
});

// The tables as the oldest supported release made them.
const VERSION_4 = `
  create table beings (id text primary key not null, name text not null default '', description text not null default '',
    custom_instruction text not null default '', source_type text not null default '', avatar_ref text not null default '',
    avatar_symbol text not null default '', is_current integer not null default 0, model_id text not null default '',
    reasoning_enabled integer not null default 0, quality_enabled integer not null default 0,
    status text not null default '', created_at real not null default 0, updated_at real not null default 0);
  create index beings_is_current on beings (is_current);
  create index beings_status on beings (status);
  create index beings_updated_at on beings (updated_at);
  create table chats (id text primary key not null, being_id text not null default '', title text not null default '',
    last_seen_message_id real not null default 0, created_at real not null default 0, updated_at real not null default 0);
  create index chats_being_id on chats (being_id);
  create index chats_updated_at on chats (updated_at);
  create table messages (id text primary key not null, being_id text not null default '', chat_id text not null default '',
    role text not null default '', text text not null default '', attachments_json text not null default '',
    created_at real not null default 0);
  create index messages_being_id on messages (being_id);
  create index messages_chat_id on messages (chat_id);
  create index messages_created_at on messages (created_at);
  insert into beings (id, name, is_current, updated_at) values ('1', 'Ada', 1, 1700000000000);
  insert into chats (id, being_id, title, last_seen_message_id) values ('2', '1', 'Hello', 7);
  insert into messages (id, being_id, chat_id, role, text, created_at) values ('7', '1', '2', 'user', 'Hi', 1700000000001);
  pragma user_version = 4`;

/**
 * Runs SQL on a file directly, without the migration that a companion database would start. Both
 * connections are closed, so the file is at rest when the test goes on. The parameter hides the
 * imported sql tag here.
 */
async function store(name: string, sql: string): Promise<void> {
  const { writer, reader } = await openSqlDatabase(name);
  await writer.exec(sql);
  await Promise.all([writer.close(), reader.close()]);
}

/** A database with 500 chats, and its file. */
async function closedDatabase() {
  // Callers that need the name build it again from count.
  const name = `closed-${++count}`;
  const database = createCompanionDatabase(name);
  // Titles of 500 characters in 500 rows make 250,000 bytes of text, so the file has many pages
  // and half of it can be damaged while its beginning stays whole.
  const created = Array.from({ length: 500 }, (_, id) => ({ id: String(id), title: "x".repeat(500) }));
  await database.write((writer) => writer.applyChanges({ chats: { created } }));
  // When the last connection closes, SQLite moves the write-ahead log into the main file, which
  // then holds all rows by itself.
  await database.close();
  return { database, path: join(testDevice.folder, name) };
}

/**
 * Describes a database so that two of them can be compared with toEqual.
 */
async function shapeOf(name: string) {
  const { writer, reader } = await openSqlDatabase(name);
  // Sorted by table and column name, because added columns stand at the end of a migrated table
  // but elsewhere in a new one. The order of columns is thus left out of the comparison.
  const columns = `select m.name, c.name, c.type, c."notnull", c.dflt_value, c.pk
    from sqlite_schema m, pragma_table_info(m.name) c where m.type = 'table' order by 1, 2`;
  const indexes = "select name, sql from sqlite_schema where type = 'index' order by name";
  const shape = {
    columns: await reader.all(columns),
    indexes: await reader.all(indexes),
    version: await version(reader),
  };
  await Promise.all([writer.close(), reader.close()]);
  return shape;
}

const version = async (connection: SqlConnection) => (await connection.all("pragma user_version"))[0]![0];

test("a version 4 database opens with its rows and the shape of a new one", async () => {
  await store("old", VERSION_4);
  // Nothing is opened yet: the migration runs with the first select below.
  const old = createCompanionDatabase("old");
  await createCompanionDatabase("new").ready();
  // The last two fields didn't exist in version 4, so their values show that added columns give
  // stored rows their defaults.
  expect(await old.db.select().from(beings)).toMatchObject([
    { id: "1", name: "Ada", isCurrent: true, updatedAt: 1700000000000, phoneFriendStatus: "", chatBackgroundZoom: 1 },
  ]);
  expect(await old.db.select().from(chats)).toMatchObject([{ id: "2", title: "Hello", lastSeenMessageId: 7 }]);
  expect(await old.db.select().from(messages).where(eq(messages.chatId, "2"))).toMatchObject([
    { id: "7", text: "Hi", createdAt: 1700000000001, clientMessageId: "", recallCount: 0 },
  ]);
  const shape = await shapeOf("old");
  expect(shape).toEqual(await shapeOf("new"));
  // Written as a number, so raising the database version means changing this test as well.
  expect(shape.version).toBe(35);
  // The first value of each row is the table's name. Comparing the sets finds a table that no
  // migration creates as well as one that the schema doesn't list.
  expect(new Set(shape.columns.map(([table]) => table))).toEqual(new Set([...tableNames, "local_values"]));
});

test("a changed index reaches a database whose tables are up to date, and nothing else is touched", async () => {
  const { database } = await closedDatabase();
  const name = `closed-${count}`;
  const shape = await shapeOf(name);
  // application_id holds the version of the indexes. With 0 it no longer matches, so the next
  // opening compares the indexes although user_version is current.
  await store(name, "drop index social_messages_conversation_id; pragma application_id = 0");
  // Same name and column, but the names are unquoted, so the stored text differs from the
  // generated one and the index has to be made again.
  await store(name, "create index social_messages_conversation_id on social_messages (conversation_id)");
  // Opens the database and so repairs the index; the 500 rows show that the file was migrated and
  // not replaced.
  expect(await database.db.$count(chats)).toBe(500);
  expect(await shapeOf(name)).toEqual(shape);
  // If this hash is another one, an index has changed: raise INDEXES_VERSION, or stored databases keep the old index.
  expect(createHash("sha1").update(JSON.stringify(shape.indexes)).digest("hex")).toBe(
    "5320b423aa2a0c2e37cea07c660addcbc245a0b5",
  );
});

// The supported versions run from 4 to 35, so 3 and 36 are the nearest ones outside. In the third
// case the version is fine, but the step to version 5 adds title_icon, which the table already
// has, and the migration fails.
test.each([
  ["too old", "create table beings (id text); pragma user_version = 3"],
  ["from a newer app", "create table beings (id text); pragma user_version = 36"],
  ["that can't be migrated", "create table chats (id text, title_icon text); pragma user_version = 4"],
])("a database %s is replaced by an empty one", async (_, sql) => {
  const name = `unusable-${++count}`;
  await store(name, sql);
  const log = jest.spyOn(console, "error").mockImplementation();
  const database = createCompanionDatabase(name);
  await database.write((writer) => writer.applyChanges({ chats: { created: [{ id: "1" }] } }));
  expect(await database.db.$count(chats)).toBe(1);
  // One message means one replacement: the write replaced the file, and the count used the new
  // one.
  expect(log).toHaveBeenCalledTimes(1);
  log.mockRestore();
});

test("a full device doesn't cost the stored rows", async () => {
  const { database } = await closedDatabase();
  killAtStatement(1);
  // Free space below SPACE_TO_OPEN makes openOrReplace pass the error on instead of deleting the
  // file. With enough space the failed opening could end in an empty database.
  const freeSpace = jest.spyOn(files, "freeSpace").mockResolvedValue(0);
  await expect(database.ready()).rejects.toThrow();
  freeSpace.mockRestore();
  // The failed opening isn't remembered, so this query opens the same file again and finds its
  // rows.
  expect(await database.db.$count(chats)).toBe(500);
});

test.each([
  ["a read", (database: CompanionDatabase) => database.db.select().from(chats)],
  ["a write", (database: CompanionDatabase) => database.write(({ db }) => db.select().from(chats))],
])("a file that %s finds damaged is replaced by an empty one", async (_case, find) => {
  const { database, path } = await closedDatabase();
  const content = readFileSync(path);
  // Overwrites the second half only: the header at the start of the file stays as it was, and the
  // damage comes to light when the pages behind it are read.
  writeFileSync(path, content.fill(255, content.length / 2));

  const log = jest.spyOn(console, "error").mockImplementation();
  // The operation that finds the damage still fails, even though the file is replaced before its
  // error is passed on. Only later operations work on the new file.
  await expect(find(database)).rejects.toThrow();
  await database.write((writer) => writer.applyChanges({ chats: { created: [{ id: "1" }] } }));
  // Chat "1" was also among the 500 old ones, so a file that had been kept would give 500 here.
  expect(await database.db.$count(chats)).toBe(1);
  expect(log).toHaveBeenCalledTimes(1);
  log.mockRestore();
});

test("a chat's newest messages and its use of memory are found without reading the whole chat", async () => {
  const database = newDatabase();
  // As text, "9" would come after "10", and as floating-point numbers the two long ids, 2^53 + 1
  // and 2^53, would be equal. Only an exact order by numeric value puts all four right.
  const ids = ["9", "10", "9007199254740993", "9007199254740992"];
  const created = ids.map((id) => ({ id, chat_id: "1", role: "assistant", memory_level: id === "9" ? "low" : "off" }));
  await database.write((writer) => writer.applyChanges({ messages: { created } }));
  const inChat = eq(messages.chatId, "1");
  const newest = database.db
    .select({ id: messages.id })
    .from(messages)
    .where(inChat)
    .orderBy(desc(idOrder(messages.id)));
  const remembered = database.db
    .select({ id: messages.id })
    .from(messages)
    .where(sql`${inChat} and ${usedMemory(messages)}`);
  expect((await newest).map(({ id }) => id)).toEqual(["9007199254740993", "9007199254740992", "10", "9"]);
  expect(await remembered).toEqual([{ id: "9" }]);

  // A second pair of connections to the same file, because the companion database has no way to
  // run an explain statement.
  const { reader, writer } = await openSqlDatabase(`test-${count}`);
  // Explains the very text and parameters that drizzle sends, so the plan is that of the real
  // query.
  const planOf = async (query: { toSQL(): { sql: string; params: unknown[] } }) => {
    const { sql: text, params } = query.toSQL();
    return JSON.stringify(await reader.all(`explain query plan ${text}`, params as string[]));
  };
  // SQLite reports a temporary B-tree when it has to sort. Its absence after the index's name
  // means that the index already delivers the messages in order, so a reader can stop after the
  // newest ones.
  expect(await planOf(newest)).toMatch(/INDEX messages_chat_id(?!.*TEMP B-TREE)/);
  expect(await planOf(remembered)).toContain("INDEX messages_with_memory");
  await Promise.all([reader.close(), writer.close()]);
});
