import { rmSync } from "node:fs";
import { join } from "node:path";
import { DatabaseSync, type StatementSync } from "node:sqlite";
import type { SqlConnection, SqlConnections, SqlValue } from "./sql.types";
import { testDevice } from "./testDevice.node";

export type * from "./sql.types";

const { folder } = testDevice;

export async function openSqlDatabase(name: string): Promise<SqlConnections> {
  return { writer: await connect(name), reader: await connect(name) };
}

/** Refuses to delete an open file, as Android does. */
export async function deleteSqlDatabase(name: string): Promise<void> {
  const isOpen = [...openDatabases].some((database) => database.location() === join(folder, name));
  if (isOpen) throw new Error(`${name} is open`);
  for (const suffix of ["", "-wal", "-shm"]) rmSync(join(folder, name + suffix), { force: true });
}

let statementsBeforeKill = Infinity;
const openDatabases = new Set<DatabaseSync>();

/** Ends all connections just before the n-th statement from now, as when the system kills the app. */
export function killAtStatement(count: number): void {
  statementsBeforeKill = count;
}

function countStatement(): void {
  if (--statementsBeforeKill > 0) return;
  statementsBeforeKill = Infinity;
  for (const database of openDatabases) database.close();
  openDatabases.clear();
}

export async function connect(name: string): Promise<SqlConnection> {
  const database = new DatabaseSync(join(folder, name));
  openDatabases.add(database);
  const prepare = (sql: string): StatementSync => {
    countStatement();
    const statement = database.prepare(sql);
    statement.setReturnArrays(true);
    return statement;
  };
  return {
    all: async (sql, params = []) => prepare(sql).all(...params) as unknown as SqlValue[][],
    run: async (sql, params = []) => void prepare(sql).run(...params),
    exec: async (sql) => {
      countStatement();
      database.exec(sql);
    },
    close: async () => {
      if (openDatabases.delete(database)) database.close();
    },
  };
}
