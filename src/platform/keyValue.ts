import type { ListedKeyValueStorage } from "./keyValue.types";
import { connect, type SqlConnection } from "./sql";

let opening: Promise<SqlConnection> | undefined;

// The library has such a storage, too. It asks the database twelve times before it is open, and each answer waits until
// the app's start leaves the thread free. The file and its table are the same.
function opened(): Promise<SqlConnection> {
  opening ??= open().catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

async function open(): Promise<SqlConnection> {
  const connection = await connect("ExpoSQLiteStorage");
  await connection.exec("create table if not exists storage (key text primary key not null, value text)");
  return connection;
}

export const keyValue: ListedKeyValueStorage = {
  async get(key) {
    const [row] = await (await opened()).all("select value from storage where key = ?", [key]);
    return (row?.[0] ?? null) as string | null;
  },
  set: async (key, value) =>
    (await opened()).run("insert or replace into storage (key, value) values (?, ?)", [key, value]),
  remove: async (key) => (await opened()).run("delete from storage where key = ?", [key]),
  keys: async () => (await (await opened()).all("select key from storage")).map(([key]) => key as string),
};
