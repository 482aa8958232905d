import type { KeyValueStorage } from "./keyValue.types";

// A browser has no safe place for secrets, so this is only for development. Only browser builds resolve this file: it
// must never get into the phone's code.
const PREFIX = "ostrel.secure.";

export const secureStorage: KeyValueStorage = {
  get: async (key) => localStorage.getItem(PREFIX + key),
  set: async (key, value) => localStorage.setItem(PREFIX + key, value),
  remove: async (key) => localStorage.removeItem(PREFIX + key),
};
