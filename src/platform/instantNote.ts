import { File, Paths } from "expo-file-system";
import type { InstantNote } from "./instantNote.types";

// The library's synchronous calls: a few bytes take less time than the way to another thread and back.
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
