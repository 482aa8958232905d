import { files } from "./files";
import type { ImageArea, ImageEditor, ImageEncoding, ImageSize } from "./images.types";

export type * from "./images.types";

/** Node has no image encoder. Tests import "@/platform/images.node" to set its results and read its steps. */
export const scriptedImages = {
  size: { width: 4000, height: 3000 } as ImageSize,
  /** Sizes in bytes of the next encoded images, one after the other; an error makes the encoder fail. */
  encoded: [] as (number | Error)[],
  steps: [] as ({ resize: Partial<ImageSize> } | { crop: ImageArea } | { encode: ImageEncoding; size: ImageSize })[],
};

export async function editImage<Result>(source: string, job: (image: ImageEditor) => Promise<Result>): Promise<Result> {
  let size = scriptedImages.size;
  const bytes = (encoding: ImageEncoding) => {
    scriptedImages.steps.push({ encode: encoding, size });
    const next = scriptedImages.encoded.shift() ?? 1;
    if (next instanceof Error) throw next;
    return Buffer.alloc(next, "x");
  };
  return job({
    get width() {
      return size.width;
    },
    get height() {
      return size.height;
    },
    async resize(wanted) {
      scriptedImages.steps.push({ resize: wanted });
      const scale = wanted.width ? wanted.width / size.width : (wanted.height ?? size.height) / size.height;
      size = { width: Math.round(size.width * scale), height: Math.round(size.height * scale), ...wanted };
    },
    async crop(area) {
      scriptedImages.steps.push({ crop: area });
      size = { width: area.width, height: area.height };
    },
    async save(encoding) {
      const uri = files.join(files.temporary, `encoded-${scriptedImages.steps.length}`);
      await files.writeBytes(uri, bytes(encoding));
      return uri;
    },
    encode: async (encoding) => bytes(encoding).toString("base64"),
  });
}

export const discardImage = (uri: string): Promise<void> => files.delete(uri);

const PNG_HEADER_LENGTH = 24;

/** Copies the file unchanged, and calculates only the new size from the PNG's header. */
export async function resizeImage(
  source: string,
  target: string,
  { width }: { width: number; quality: number },
): Promise<{ width: number; height: number }> {
  const header = await files.readBytes(source, { length: PNG_HEADER_LENGTH });
  if (header.length < PNG_HEADER_LENGTH || header[1] !== 80) throw new Error("Not a PNG image");
  const size = new DataView(header.buffer, header.byteOffset);
  await files.copy(source, target);
  return { width, height: Math.round((width * size.getUint32(20)) / size.getUint32(16)) };
}
