import Storage from "expo-sqlite/kv-store";
import type { ListedKeyValueStorage } from "./keyValue.types";

export const keyValue: ListedKeyValueStorage = {
  get: (key) => Storage.getItemAsync(key),
  set: (key, value) => Storage.setItemAsync(key, value),
  remove: async (key) => void (await Storage.removeItemAsync(key)),
  keys: () => Storage.getAllKeysAsync(),
};
