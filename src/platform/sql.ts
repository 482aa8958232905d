import { deleteDatabaseAsync, openDatabaseAsync, type SQLiteStatement } from "expo-sqlite";
import { Platform } from "react-native";
import { openAlone } from "./openAlone";
import type { SqlConnection, SqlConnections, SqlValue } from "./sql.types";

export type * from "./sql.types";

export async function openSqlDatabase(name: string): Promise<SqlConnections> {
  const writer = await connect(name);
  return { writer, reader: Platform.OS === "web" ? writer : await connect(name) };
}

export function deleteSqlDatabase(name: string): Promise<void> {
  return deleteDatabaseAsync(name);
}

/** A browser hands over each page of a file slowly: they are larger there, and those that were read stay. */
const BROWSER_SETTINGS = "pragma page_size = 65536; pragma cache_size = -65536";

export async function connect(name: string): Promise<SqlConnection> {
  const database = await openAlone(() => openDatabaseAsync(name, { useNewConnection: Platform.OS !== "web" }));
  // A damaged file opens all the same: whoever reads it decides what becomes of it.
  if (Platform.OS === "web") await database.execAsync(BROWSER_SETTINGS).catch(() => undefined);
  // Preparing and ending a statement each wait for the database's thread: the app's few queries stay prepared.
  const idle = new Map<string, SQLiteStatement>();
  return {
    async all(sql, params = []) {
      const kept = idle.get(sql);
      idle.delete(sql);
      const statement = kept ?? (await database.prepareAsync(sql));
      try {
        const result = await statement.executeForRawResultAsync<Record<string, SqlValue>>([...params]);
        const rows = (await result.getAllAsync()) as SqlValue[][];
        // The same query may have run beside this one: one statement is enough to keep.
        if (idle.has(sql)) await statement.finalizeAsync();
        else idle.set(sql, statement);
        return rows;
      } catch (error) {
        await statement.finalizeAsync().catch(() => undefined);
        throw error;
      }
    },
    run: async (sql, params = []) => void (await database.runAsync(sql, [...params])),
    exec: (sql) => database.execAsync(sql),
    close: () => database.closeAsync(),
  };
}
