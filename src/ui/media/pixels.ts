import { PixelRatio, type ImageProps } from "react-native";
import { discardImage, editImage } from "@/platform/images";
import { MOST_PIXELS, scaled, type Size } from "./placement";

/** React Native leaves out every other pixel of a picture, or more, until its longer side has at most this many. */
const LONGEST_SIDE = 2048;

/** Makes React Native use all pixels where the user would notice the missing ones. */
export function resizeMethodFor(image: Size, drawn: Size): ImageProps["resizeMethod"] {
  const isCut = Math.max(image.width, image.height) > LONGEST_SIDE;
  const isSeen = Math.max(drawn.width, drawn.height) * PixelRatio.get() > LONGEST_SIDE / 2;
  return isCut && isSeen && image.width * image.height <= MOST_PIXELS ? "none" : "auto";
}

type Picture = { uri: string; size: Size };

/**
 * For a long screenshot with too many pixels for Android: returns a copy in the width in which it is drawn. The copy is
 * deleted once the signal aborts. Other pictures are returned as they are.
 */
export async function drawablePicture(original: Picture, width: number, closing: AbortSignal): Promise<Picture> {
  const { uri, size } = original;
  const most = Math.sqrt(MOST_PIXELS / (size.width * size.height));
  if (most >= 1 || size.height < 3 * size.width) return original;
  const scale = Math.min(most, (width * PixelRatio.get()) / size.width);
  const copy = await editImage(uri, async (image) => {
    await image.resize({ width: Math.floor(size.width * scale) });
    return image.save({ mimeType: "image/jpeg", quality: 0.9 });
  });
  const discard = () => void discardImage(copy);
  // The page may have been closed while the copy was made.
  if (closing.aborted) discard();
  else closing.addEventListener("abort", discard);
  return { uri: copy, size: scaled(size, scale) };
}
