import { getDocumentAsync } from "expo-document-picker";
import type { PickedAsset } from "./imagePicker.types";

export const documentPicker = {
  /** Documents of a MIME type ("image/*"), copied to where the app can read them; null when the user cancels. */
  async choose({ type, multiple }: { type: string; multiple: boolean }): Promise<PickedAsset[] | null> {
    // Without `base64: false` the browser would read each file completely.
    return (await getDocumentAsync({ type, multiple, copyToCacheDirectory: true, base64: false })).assets;
  },
};
