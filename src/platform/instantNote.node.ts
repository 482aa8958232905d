import type { InstantNote } from "./instantNote.types";
import { testDevice } from "./testDevice.node";

const KEY = "instantNote";

export const instantNote: InstantNote = {
  read: () => testDevice.keyValues.get(KEY) ?? "",
  write: (text) => void testDevice.keyValues.set(KEY, text),
};
