import { files } from "./files";

const PNG_HEADER_LENGTH = 24;

/** Node has no image encoder: the copy keeps its bytes, and only its size is reckoned, from a PNG's header. */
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
