import { toBase64 } from "@/platform/crypto";
import { documentPicker } from "@/platform/documentPicker";
import { files } from "@/platform/files";
import { checkedHandle, type FileHandle } from "./fileHandle";
import {
  DEFAULT_FILE_UPLOAD_MAX_MB,
  fileUploadMaxBytes,
  isSupportedUploadFileType,
  UPLOAD_FILE_TYPE_UNSUPPORTED_CODE,
} from "./uploadLimits";

type PickedFile = FileHandle & {
  /** The whole file in base64. */
  content: string;
};

/** One document of any type that `accepts` takes; null when the user cancels. */
export async function pickFile(
  byteLimit = fileUploadMaxBytes(DEFAULT_FILE_UPLOAD_MAX_MB),
  accepts: (name: string, mimeType: string) => boolean = isSupportedUploadFileType,
): Promise<FileHandle | null> {
  const [asset] = (await documentPicker.choose({ type: "*/*", multiple: false })) ?? [];
  if (!asset) return null;
  const file = await checkedHandle(asset, { name: "", mimeType: "application/octet-stream" }, byteLimit);
  if (!accepts(file.name, file.mimeType)) throw new Error(UPLOAD_FILE_TYPE_UNSUPPORTED_CODE);
  return file;
}

export async function pickAndReadFile(...limits: Parameters<typeof pickFile>): Promise<PickedFile | null> {
  const file = await pickFile(...limits);
  return file && { ...file, content: toBase64(await files.readBytes(file.uri)) };
}
