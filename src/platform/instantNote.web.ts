import type { InstantNote } from "./instantNote.types";

export function instantNote(name: string): InstantNote {
  const key = `ostrel.${name}`;
  return {
    read: () => localStorage.getItem(key) ?? "",
    write: (text) => localStorage.setItem(key, text),
  };
}
