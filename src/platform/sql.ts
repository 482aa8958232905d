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

/** Browsers read each page of a database file slowly, so pages are larger there and stay in memory once read. */
const BROWSER_SETTINGS = "pragma page_size = 65536; pragma cache_size = -65536";

export async function connect(name: string): Promise<SqlConnection> {
  const database = await openAlone(() => openDatabaseAsync(name, { useNewConnection: Platform.OS !== "web" }));
  // A damaged file can still be opened: the code that reads it handles the damage.
  if (Platform.OS === "web") await database.execAsync(BROWSER_SETTINGS).catch(() => undefined);
  // Preparing and finalizing a statement each wait for the database's thread. The app has few different queries, so
  // their statements are kept.
  const idle = new Map<string, SQLiteStatement>();
  return {
    async all(sql, params = []) {
      const kept = idle.get(sql);
      idle.delete(sql);
      const statement = kept ?? (await database.prepareAsync(sql));
      try {
        const result = await statement.executeForRawResultAsync<Record<string, SqlValue>>([...params]);
        const rows = (await result.getAllAsync()) as SqlValue[][];
        // If the same query ran at the same time, its statement has already been kept.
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
