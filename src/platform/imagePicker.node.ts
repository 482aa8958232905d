import type { ImagePicker } from "./imagePicker.types";

export type * from "./imagePicker.types";

/** Nobody is there to choose: tests spy on it and answer. */
export const imagePicker: ImagePicker = {
  choose: async () => null,
  requestCamera: async () => true,
  takePhoto: async () => null,
  pending: async () => null,
};
