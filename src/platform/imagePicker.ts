import {
  getPendingResultAsync,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  type ImagePickerOptions,
  type ImagePickerResult,
} from "expo-image-picker";
import type { ImagePicker, PickedAsset } from "./imagePicker.types";

export type * from "./imagePicker.types";

// With full quality the system returns the original file, so a GIF stays animated.
const asTheyAre: ImagePickerOptions = { mediaTypes: ["images"], allowsEditing: false, quality: 1 };

function assetsOf({ assets }: ImagePickerResult): PickedAsset[] | null {
  if (!assets) return null;
  return assets.map(({ uri, fileName, mimeType, fileSize, width, height }) => ({
    uri,
    name: fileName ?? undefined,
    mimeType,
    size: fileSize,
    width,
    height,
  }));
}

export const imagePicker: ImagePicker = {
  async choose(limit) {
    const several = limit !== 1;
    return assetsOf(
      await launchImageLibraryAsync({
        ...asTheyAre,
        allowsMultipleSelection: several,
        ...(several && { selectionLimit: limit, orderedSelection: true }),
      }),
    );
  },
  requestCamera: async () => (await requestCameraPermissionsAsync()).granted,
  takePhoto: async () => assetsOf(await launchCameraAsync(asTheyAre)),
  async pending() {
    const result = await getPendingResultAsync();
    return result && "assets" in result ? assetsOf(result) : null;
  },
};
