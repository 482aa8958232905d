import { ImageManipulator, SaveFormat, type ImageRef } from "expo-image-manipulator";
import { files } from "./files";
import type { ImageEditor, ImageEncoding } from "./images.types";

export type * from "./images.types";

const formats = { "image/jpeg": SaveFormat.JPEG, "image/png": SaveFormat.PNG, "image/webp": SaveFormat.WEBP };
const optionsOf = ({ mimeType, quality }: ImageEncoding) => ({ format: formats[mimeType], compress: quality });

/** No use of an image needs more, and the photos of some cameras would otherwise exceed the phone's memory. */
const LARGEST_SIDE = 6144;
/** WebP allows no longer side. */
const LONGEST_SIDE = 16_383;

/**
 * Opens an image within LARGEST_SIDE, since its size is unknown until then. A long screenshot would become unreadable
 * that way, so it is opened again with as many pixels as that square has.
 */
async function openImage(uri: string) {
  const within = async (maxWidth: number, maxHeight: number) => {
    const context = ImageManipulator.manipulate(uri, { maxWidth, maxHeight });
    try {
      return { context, bitmap: await context.renderAsync() };
    } catch (failure) {
      context.release();
      throw failure;
    }
  };
  const image = await within(LARGEST_SIDE, LARGEST_SIDE);
  const { width, height } = image.bitmap;
  const longer = Math.max(width, height);
  if (longer < LARGEST_SIDE || longer < 2 * Math.min(width, height)) return image;
  image.bitmap.release();
  image.context.release();
  const scale = LARGEST_SIDE / Math.sqrt(width * height);
  const bound = (side: number) => Math.min(LONGEST_SIDE, Math.floor(side * scale));
  return within(bound(width), bound(height));
}

/** Opens an image for one job. A full-size photo takes much memory, so it is released even when the job fails. */
export async function editImage<Result>(source: string, job: (image: ImageEditor) => Promise<Result>): Promise<Result> {
  const opened = await openImage(await files.displayUri(source));
  const { context } = opened;
  let bitmap: ImageRef | undefined = opened.bitmap;
  const draw = async () => {
    bitmap?.release();
    bitmap = undefined;
    bitmap = await context.renderAsync();
  };
  try {
    return await job({
      get width() {
        return bitmap!.width;
      },
      get height() {
        return bitmap!.height;
      },
      resize(size) {
        context.resize(size);
        return draw();
      },
      crop({ x, y, width, height }) {
        context.crop({ originX: x, originY: y, width, height });
        return draw();
      },
      save: async (encoding) => (await bitmap!.saveAsync(optionsOf(encoding))).uri,
      async encode(encoding) {
        const { uri, base64 } = await bitmap!.saveAsync({ ...optionsOf(encoding), base64: true });
        await discardImage(uri);
        if (!base64) throw new Error("The image could not be encoded");
        return base64;
      },
    });
  } finally {
    bitmap?.release();
    context.release();
  }
}

/** Writes a WebP copy of an image in the given width, with its height in proportion. */
export function resizeImage(
  source: string,
  target: string,
  { width, quality }: { width: number; quality: number },
): Promise<{ width: number; height: number }> {
  return editImage(source, async (image) => {
    await image.resize({ width });
    const encoded = await image.save({ mimeType: "image/webp", quality });
    await files.copy(encoded, target);
    await discardImage(encoded);
    return { width: image.width, height: image.height };
  });
}

/** Deletes a saved image. In the browser a saved image isn't a file, so deleting fails there and nothing is lost. */
export const discardImage = (uri: string): Promise<void> => files.delete(uri).catch(() => undefined);
