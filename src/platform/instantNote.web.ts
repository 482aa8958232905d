import type { InstantNote } from "./instantNote.types";

const KEY = "ostrel.instantNote";

export const instantNote: InstantNote = {
  read: () => localStorage.getItem(KEY) ?? "",
  write: (text) => localStorage.setItem(KEY, text),
};
