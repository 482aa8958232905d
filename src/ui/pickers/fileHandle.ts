import { files } from "@/platform/files";
import type { PickedAsset } from "@/platform/imagePicker";
import { UPLOAD_FILE_TOO_LARGE_CODE } from "./uploadLimits";

/** A picked file, not read yet. */
export type FileHandle = {
  name: string;
  uri: string;
  mimeType: string;
  /** In bytes. */
  size: number;
};

/** Fails for a file over the limit before anything of it is read, also when the picker doesn't tell its size. */
export async function checkedHandle(
  { uri, name, mimeType, size }: PickedAsset,
  fallback: Pick<FileHandle, "name" | "mimeType">,
  byteLimit: number,
): Promise<FileHandle> {
  const bytes = (await files.info(uri))?.size || size || 0;
  if (bytes > byteLimit) throw new Error(UPLOAD_FILE_TOO_LARGE_CODE);
  return { name: name || fallback.name, uri, mimeType: mimeType || fallback.mimeType, size: bytes };
}
