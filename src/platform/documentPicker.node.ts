import type { PickedAsset } from "./imagePicker.types";

/** Cancels at once: tests replace `choose` with a spy that answers. */
export const documentPicker = {
  choose: async (_filter: { type: string; multiple: boolean }): Promise<PickedAsset[] | null> => null,
};
