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

/**
 * Browsers are slow to read each page of a database, so pages are larger there and stay in memory. The journal's file
 * is kept, because making and deleting one for each change is slow, too, and would leave half a file behind if the
 * browser's tab was closed meanwhile.
 */
const BROWSER_SETTINGS = "pragma page_size = 65536; pragma cache_size = -65536; pragma journal_mode = truncate";

/** Files for two databases with a journal each, and two to spare: as many as the library makes. */
const BROWSER_FILES = 6;

/**
 * In the browser, databases lie in files that the library makes only at the very first start. If the tab was closed
 * during that, there are too few files, and nothing could ever be stored.
 */
async function addMissingFiles(): Promise<void> {
  const folder = await (await navigator.storage.getDirectory()).getDirectoryHandle("expo-sqlite", { create: true });
  let count = 0;
  for await (const _ of folder.keys()) count++;
  while (count > 0 && count < BROWSER_FILES) await folder.getFileHandle(`added-${count++}`, { create: true });
}

export async function connect(name: string): Promise<SqlConnection> {
  const database = await openAlone(async () => {
    if (Platform.OS === "web") await addMissingFiles();
    return openDatabaseAsync(name, { useNewConnection: Platform.OS !== "web" });
  });
  // A damaged file may refuse these settings. It is opened all the same: the code that reads it deals with the damage.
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
