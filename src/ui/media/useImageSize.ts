import { Image } from "react-native";
import type { Size } from "./placement";
import { useLoaded } from "./useLoaded";

export const measureImage = (uri: string) =>
  new Promise<{ size?: Size }>((resolve) => {
    Image.getSize(
      uri,
      (width, height) => resolve({ size: { width, height } }),
      () => resolve({}),
    );
  });

/** The size of an image as it is shown. The size that a picker gives may ignore that the photo is rotated. */
export function useImageSize(uri: string, attempt = 0): { size?: Size; failed: boolean } {
  const measured = useLoaded(uri && `${attempt} ${uri}`, () => measureImage(uri));
  return { size: measured?.size, failed: measured !== undefined && !measured.size };
}
