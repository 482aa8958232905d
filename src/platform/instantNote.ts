import { File, Paths } from "expo-file-system";
import type { InstantNote } from "./instantNote.types";

// Uses the library's synchronous calls: for a few bytes they are faster than a call on another thread.
export function instantNote(name: string): InstantNote {
  const file = () => new File(Paths.document, `${name}.json`);
  return {
    read() {
      const note = file();
      return note.exists ? note.textSync() : "";
    },
    write: (text) => file().writeSync(text),
  };
}
