import type { KeyValueStorage } from "./keyValue.types";

// A browser has no safe place for secrets. This one is for developing only, so it must stay out of the phone's code:
// nothing but a browser build resolves this file.
const PREFIX = "ostrel.secure.";

export const secureStorage: KeyValueStorage = {
  get: async (key) => localStorage.getItem(PREFIX + key),
  set: async (key, value) => localStorage.setItem(PREFIX + key, value),
  remove: async (key) => localStorage.removeItem(PREFIX + key),
};
