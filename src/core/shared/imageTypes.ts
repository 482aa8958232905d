const BEGINNINGS: [mimeType: string, beginning: RegExp][] = [
  ["image/jpeg", /^\xff\xd8\xff/],
  ["image/png", /^\x89PNG/],
  ["image/gif", /^GIF8/],
  ["image/webp", /^RIFF.{4}WEBP/s],
  ["image/avif", /^.{4}ftypavi/s],
  ["image/heic", /^.{4}ftyp(he|mif1|msf1)/s],
  ["image/bmp", /^BM/],
  ["image/tiff", /^(II\*\0|MM\0\*)/],
];

/** Reads an image's type from its first bytes, since its name may be wrong. Undefined when the file isn't an image. */
export function imageTypeOf(content: Uint8Array): string | undefined {
  const start = String.fromCharCode(...content.subarray(0, 16));
  return BEGINNINGS.find(([, beginning]) => beginning.test(start))?.[0];
}

/** Whether an image of this type may have clear areas, which JPEG would paint black. */
export const mayBeClear = (mimeType: string) => !["image/jpeg", "image/heic", "image/heif"].includes(mimeType);
