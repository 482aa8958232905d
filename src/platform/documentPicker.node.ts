import type { PickedAsset } from "./imagePicker.types";

/** Nobody is there to choose: tests spy on it and answer. */
export const documentPicker = {
  choose: async (_filter: { type: string; multiple: boolean }): Promise<PickedAsset[] | null> => null,
};
