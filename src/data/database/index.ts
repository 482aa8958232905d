import { drizzle } from "drizzle-orm/sqlite-proxy";
import { createSerialQueue } from "@/core/shared/async";
import {
  deleteSqlDatabase,
  openSqlDatabase,
  type SqlConnection,
  type SqlConnections,
  type SqlValue,
} from "@/platform/sql";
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

  const open = () => {
    opening ??= openOrReplace(name).catch((error: unknown) => {
      opening = undefined;
      throw error;
    });
    return opening;
  };

  return {
    /** Opens the database and brings it to the current version; every operation does so by itself. */
    ready: async () => void (await open()),

    db: readerOf(async () => (await open()).reader),

    /** Runs write blocks one at a time, each in a transaction: a block that fails leaves nothing behind. */
    write<Result>(job: (writer: DatabaseWriter) => Promise<Result>): Promise<Result> {
      return enqueue("write", async () => {
        const { writer } = await open();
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
          // After a failure too: in the browser, where both share a connection, a reader may have seen the block's rows.
          announceTableChanges(touched);
        }
      });
    },

    async getLocalValue(key: string): Promise<string | undefined> {
      const [row] = await (await open()).reader.all(`select "value" from "local_values" where "key" = ?`, [key]);
      return row?.[0] as string | undefined;
    },

    /** For tests that start the app anew: the next operation opens the stored file again. */
    async close(): Promise<void> {
      const connections = await opening;
      opening = undefined;
      for (const connection of new Set(connections && Object.values(connections))) await connection.close();
    },
  };
}

/** The one local copy of the signed-in account. */
export const companionDatabase = createCompanionDatabase("ostrel_app_v6");

/** The database only mirrors the server: one that can't be used is replaced by an empty one, which sync fills again. */
async function openOrReplace(name: string): Promise<SqlConnections> {
  try {
    return await openCurrent(name);
  } catch (error) {
    console.error("[database] replaced by an empty one", error);
    await deleteSqlDatabase(name);
    return openCurrent(name);
  }
}

async function openCurrent(name: string): Promise<SqlConnections> {
  const connections = await openSqlDatabase(name);
  try {
    await connections.writer.exec("pragma busy_timeout = 5000; pragma journal_mode = wal; pragma synchronous = normal");
    await connections.reader.exec("pragma busy_timeout = 5000");
    await migrate(connections.writer);
    return connections;
  } catch (error) {
    for (const connection of new Set(Object.values(connections))) await connection.close();
    throw error;
  }
}

function readerOf(connect: () => Promise<SqlConnection>): DatabaseReader {
  return drizzle(async (sql, params, method) => {
    const rows = await (await connect()).all(sql, params as SqlValue[]);
    return { rows: method === "get" ? (rows[0] as SqlValue[]) : rows };
  });
}

function writeBlock(writer: SqlConnection, touched: Set<TableName>): DatabaseWriter {
  return {
    db: readerOf(async () => writer),
    async applyChanges(changes) {
      for (const table of await applyChangeSet(writer, changes)) touched.add(table);
    },
    setLocalValue: (key, value) =>
      writer.run(`insert or replace into "local_values" ("key", "value") values (?, ?)`, [key, value]),
    async reset() {
      await writer.exec([...tableNames, "local_values"].map((table) => `delete from "${table}"`).join(";"));
      for (const table of tableNames) touched.add(table);
    },
  };
}
