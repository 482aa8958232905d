export type ImageSize = { width: number; height: number };
export type ImageArea = ImageSize & { x: number; y: number };
/** JPEG paints transparent areas black. `quality` goes from 0 to 1 and has no effect on PNG. */
export type ImageEncoding = { mimeType: "image/jpeg" | "image/png" | "image/webp"; quality?: number };

/** An opened image. `width` and `height`, in pixels, are up to date after every step. */
export type ImageEditor = Readonly<ImageSize> & {
  /** One side alone keeps the proportions. */
  resize(size: Partial<ImageSize>): Promise<void>;
  crop(area: ImageArea): Promise<void>;
  /** Writes the image into a new file and gives its address. */
  save(encoding: ImageEncoding): Promise<string>;
  /** The encoded image in base64; no file stays behind. */
  encode(encoding: ImageEncoding): Promise<string>;
};
