import * as SecureStore from "expo-secure-store";
import type { KeyValueStorage } from "./keyValue.types";

/** For tokens and other secrets. Keys hold only letters, digits, ".", "-" and "_". */
export const secureStorage: KeyValueStorage = {
  get: (key) => SecureStore.getItemAsync(key),
  set: (key, value) => SecureStore.setItemAsync(key, value),
  remove: (key) => SecureStore.deleteItemAsync(key),
};
