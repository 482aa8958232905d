import { ImageManipulator, SaveFormat } from "expo-image-manipulator";

import { files } from "./files";

/** Writes a JPEG copy of an image in the given width, with its height in proportion. */
export async function resizeImage(
  source: string,
  target: string,
  { width, quality }: { width: number; quality: number },
): Promise<{ width: number; height: number }> {
  const context = ImageManipulator.manipulate(await files.displayUri(source)).resize({ width });
  const image = await context.renderAsync();
  try {
    const encoded = await image.saveAsync({ format: SaveFormat.JPEG, compress: quality });
    await files.copy(encoded.uri, target);
    // In the browser the encoded image is no file, and nothing is left to delete.
    await files.delete(encoded.uri).catch(() => undefined);
    return { width: encoded.width, height: encoded.height };
  } finally {
    image.release();
    context.release();
  }
}
