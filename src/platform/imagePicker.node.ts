import type { ImagePicker } from "./imagePicker.types";

export type * from "./imagePicker.types";

/** Cancels at once: tests replace these functions with spies that answer. */
export const imagePicker: ImagePicker = {
  choose: async () => null,
  requestCamera: async () => true,
  takePhoto: async () => null,
  pending: async () => null,
};
