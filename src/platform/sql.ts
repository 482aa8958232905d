import { deleteDatabaseAsync, openDatabaseAsync } from "expo-sqlite";
import { Platform } from "react-native";

import type { SqlConnection, SqlConnections, SqlValue } from "./sql.types";

export type * from "./sql.types";

export async function openSqlDatabase(name: string): Promise<SqlConnections> {
  const writer = await connect(name);
  return { writer, reader: Platform.OS === "web" ? writer : await connect(name) };
}

export function deleteSqlDatabase(name: string): Promise<void> {
  return deleteDatabaseAsync(name);
}

async function connect(name: string): Promise<SqlConnection> {
  const database = await openDatabaseAsync(name, { useNewConnection: Platform.OS !== "web" });
  const execute = async (sql: string, params: readonly SqlValue[]) => {
    const statement = await database.prepareAsync(sql);
    try {
      const result = await statement.executeForRawResultAsync<Record<string, SqlValue>>([...params]);
      return (await result.getAllAsync()) as SqlValue[][];
    } finally {
      await statement.finalizeAsync();
    }
  };
  return {
    all: (sql, params = []) => execute(sql, params),
    run: async (sql, params = []) => void (await database.runAsync(sql, [...params])),
    exec: (sql) => database.execAsync(sql),
    close: () => database.closeAsync(),
  };
}
