import { platformFaults } from "./faults";
import type { InstantNote } from "./instantNote.types";
import { testDevice } from "./testDevice.node";

export const instantNote = (name: string): InstantNote => ({
  read: () => testDevice.keyValues.get(name) ?? "",
  write: (text) => void (platformFaults.isKilled() || testDevice.keyValues.set(name, text)),
});
