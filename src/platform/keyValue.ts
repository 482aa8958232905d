import Storage from "expo-sqlite/kv-store";
import type { ListedKeyValueStorage } from "./keyValue.types";
import { openAlone } from "./openAlone";

let opening: Promise<unknown> | undefined;

/** The first call of the storage opens its database. */
async function opened(): Promise<typeof Storage> {
  opening ??= openAlone(() => Storage.getLengthAsync()).catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  await opening;
  return Storage;
}

export const keyValue: ListedKeyValueStorage = {
  get: async (key) => (await opened()).getItemAsync(key),
  set: async (key, value) => (await opened()).setItemAsync(key, value),
  remove: async (key) => void (await (await opened()).removeItemAsync(key)),
  keys: async () => (await opened()).getAllKeysAsync(),
};
