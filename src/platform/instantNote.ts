import { File, Paths } from "expo-file-system";
import type { InstantNote } from "./instantNote.types";

// The library's synchronous calls: a few bytes take less time than the way to another thread and back.
const file = () => new File(Paths.document, "instant-note.json");

export const instantNote: InstantNote = {
  read() {
    const note = file();
    return note.exists ? note.textSync() : "";
  },
  write: (text) => file().writeSync(text),
};
