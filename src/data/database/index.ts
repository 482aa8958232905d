import { drizzle } from "drizzle-orm/sqlite-proxy";
import { createSerialQueue } from "@/core/shared/async";
import { files } from "@/platform/files";
import {
  deleteSqlDatabase,
  openSqlDatabase,
  type SqlConnection,
  type SqlConnections,
  type SqlValue,
} from "@/platform/sql";
import { storageTrouble, whenUnlocked } from "@/platform/storageTrouble";
import { applyChangeSet, type ChangeSet } from "./changeSet";
import { migrate } from "./migrations";
import { announceTableChanges } from "./observe";
import { tableNames, type TableName } from "./schema";

export type { ChangeSet, CollectionChanges } from "./changeSet";

/** Queries only: rows are written through change sets, which is how observed queries learn of them. */
export type DatabaseReader = Pick<ReturnType<typeof drizzle>, "select" | "selectDistinct" | "with" | "$count">;

/** What a write block may do. Its reads see its own writes; nobody else sees them before the block has ended. */
export interface DatabaseWriter {
  db: DatabaseReader;
  applyChanges(changes: ChangeSet): Promise<void>;
  setLocalValue(key: string, value: string): Promise<void>;
  /** Empties every table and the local values. */
  reset(): Promise<void>;
}

export function createCompanionDatabase(name: string) {
  const enqueue = createSerialQueue<"write">();
  let opening: Promise<SqlConnections> | undefined;
  let db: DatabaseReader | undefined;

  const openBy = (opened: Promise<SqlConnections>) => {
    opening = opened.catch((error: unknown) => {
      opening = undefined;
      throw error;
    });
    return opening;
  };

  /**
   * Runs an operation on the database. If the file is damaged, replaces it: otherwise every later operation would fail,
   * too.
   */
  const onDatabase = async <Result>(job: (connections: SqlConnections) => Promise<Result>): Promise<Result> => {
    const used = opening ?? openBy(openOrReplace(name));
    const connections = await used;
    try {
      return await job(connections);
    } catch (error) {
      if (storageTrouble(error) === "damaged" && opening === used) {
        await openBy(closeAll(connections).then(() => replace(name, error))).catch(() => undefined);
      }
      throw error;
    }
  };

  return {
    /** Opens the database and brings it to the current version; every operation does so by itself. */
    ready: () => onDatabase(async () => undefined),

    /** Created on first use, so that the database can open before the app has loaded what queries need. */
    get db(): DatabaseReader {
      return (db ??= readerOf((read) => onDatabase(({ reader }) => read(reader))));
    },

    /** Runs write blocks one at a time, each in a transaction: a block that fails leaves nothing behind. */
    write<Result>(job: (writer: DatabaseWriter) => Promise<Result>): Promise<Result> {
      const transaction = async ({ writer }: SqlConnections) => {
        const touched = new Set<TableName>();
        await writer.exec("begin immediate");
        try {
          const result = await job(writeBlock(writer, touched));
          await writer.exec("commit");
          return result;
        } catch (error) {
          // SQLite may have rolled back by itself; the first failure is the one to report.
          await writer.exec("rollback").catch(() => undefined);
          throw error;
        } finally {
          // Also after a failure: in the browser, reader and writer share a connection, so a reader may have seen the
          // block's rows.
          announceTableChanges(touched);
        }
      };
      return enqueue("write", () => onDatabase(transaction));
    },

    /** SQLite leaves deleted data in its files. This rewrites the files without it. */
    compact: () =>
      enqueue("write", () => onDatabase(({ writer }) => writer.exec("vacuum; pragma wal_checkpoint(truncate)"))),

    async getLocalValue(key: string): Promise<string | undefined> {
      const query = `select "value" from "local_values" where "key" = ?`;
      const [row] = await onDatabase(({ reader }) => reader.all(query, [key]));
      return row?.[0] as string | undefined;
    },

    /** For tests that start the app anew: the next operation opens the stored file again. */
    async close(): Promise<void> {
      const connections = await opening;
      opening = undefined;
      if (connections) await closeAll(connections);
    },
  };
}

/** The one local copy of the signed-in account. */
export const companionDatabase = createCompanionDatabase("ostrel_app_v6");

/** In bytes. With less free space, opening can fail even if the file is intact. */
const SPACE_TO_OPEN = 1_000_000;

async function openOrReplace(name: string): Promise<SqlConnections> {
  try {
    return await whenUnlocked(() => openCurrent(name));
  } catch (error) {
    // A file that is only locked, or can't be opened because the device is full, is kept: the next operation tries
    // again.
    const trouble = storageTrouble(error);
    if (trouble === "locked" || trouble === "full" || (await files.freeSpace()) < SPACE_TO_OPEN) throw error;
    return replace(name, error);
  }
}

/** The database only mirrors the server: one that can't be used is replaced by an empty one, which sync fills again. */
async function replace(name: string, reason: unknown): Promise<SqlConnections> {
  console.error("[database] replaced by an empty one", reason);
  await deleteSqlDatabase(name);
  return openCurrent(name);
}

async function closeAll(connections: SqlConnections): Promise<void> {
  for (const connection of new Set(Object.values(connections))) await connection.close();
}

async function openCurrent(name: string): Promise<SqlConnections> {
  const connections = await openSqlDatabase(name);
  try {
    const { writer, reader } = connections;
    // What SQLite needs to undo a large change stays in memory (`temp_store`) instead of in another file.
    const settings = ["busy_timeout = 5000", "journal_mode = wal", "synchronous = normal", "temp_store = memory"];
    await writer.exec(settings.map((setting) => `pragma ${setting}`).join("; "));
    if (reader !== writer) await reader.exec("pragma busy_timeout = 5000");
    await migrate(writer);
    return connections;
  } catch (error) {
    await closeAll(connections);
    throw error;
  }
}

type Read = (connection: SqlConnection) => Promise<SqlValue[][]>;

function readerOf(onConnection: (read: Read) => Promise<SqlValue[][]>): DatabaseReader {
  return drizzle(async (sql, params, method) => {
    const rows = await onConnection((connection) => connection.all(sql, params as SqlValue[]));
    return { rows: method === "get" ? (rows[0] as SqlValue[]) : rows };
  });
}

function writeBlock(writer: SqlConnection, touched: Set<TableName>): DatabaseWriter {
  return {
    db: readerOf((read) => read(writer)),
    async applyChanges(changes) {
      for (const table of await applyChangeSet(writer, changes)) touched.add(table);
    },
    setLocalValue: (key, value) =>
      writer.run(`insert or replace into "local_values" ("key", "value") values (?, ?)`, [key, value]),
    async reset() {
      const tables = [...tableNames, "local_values"];
      const filled = await writer.all(
        tables.map((table) => `select '${table}' where exists (select 1 from "${table}")`).join(" union all "),
      );
      // Only tables with rows: emptying writes to a table and its indexes even if there are none, which would delay a
      // first start.
      await writer.exec(filled.map(([table]) => `delete from "${table}"`).join(";"));
      for (const table of tableNames) touched.add(table);
    },
  };
}
