import { t } from "@/core/i18n";
import { imageTypeOf } from "@/core/shared/imageTypes";
import { systemClock } from "@/platform/clock";
import { documentPicker } from "@/platform/documentPicker";
import { files } from "@/platform/files";
import { imagePicker, type PickedAsset } from "@/platform/imagePicker";
import { checkedHandle, type FileHandle } from "./fileHandle";
import { logImagePerf } from "./imagePerf";
import {
  CAMERA_PERMISSION_DENIED_CODE,
  MAX_IMAGE_UPLOAD_FILE_BYTES,
  UPLOAD_IMAGE_COUNT_EXCEEDED_CODE,
  UPLOAD_IMAGE_UNREADABLE_CODE,
} from "./uploadLimits";

export type ImageFileHandle = FileHandle & {
  /** In pixels; absent when the document picker gave the image. */
  width?: number;
  height?: number;
};

async function imageHandles(
  assets: readonly PickedAsset[] | null,
  fallback = { name: "avatar.jpg", mimeType: "image/jpeg" },
): Promise<ImageFileHandle[]> {
  const handles: ImageFileHandle[] = [];
  for (const asset of assets ?? []) {
    if (!asset.uri) continue;
    const { width, height } = asset;
    const picked = await checkedHandle(asset, fallback, MAX_IMAGE_UPLOAD_FILE_BYTES);
    const mimeType = imageTypeOf(await files.readBytes(picked.uri, { length: 16 }));
    if (!mimeType) throw new Error(UPLOAD_IMAGE_UNREADABLE_CODE);
    const handle = { ...picked, mimeType };
    handles.push(width === undefined ? handle : { ...handle, width, height });
  }
  return handles;
}

export async function pickImageFile(): Promise<ImageFileHandle | null> {
  const assets = await imagePicker.choose(1);
  logImagePerf("picker_returned", { source: "library", canceled: !assets });
  return (await imageHandles(assets))[0] ?? null;
}

/** Images in the order chosen; a limit of 0 means any number. */
export async function pickImageFiles(limit = 0, source: "library" | "files" = "library"): Promise<ImageFileHandle[]> {
  const fromFiles = source === "files";
  const assets = fromFiles
    ? await documentPicker.choose({ type: "image/*", multiple: limit !== 1 })
    : await imagePicker.choose(limit);
  // Some systems' pickers don't know a limit.
  if (limit > 0 && assets && assets.length > limit) throw new Error(UPLOAD_IMAGE_COUNT_EXCEEDED_CODE);
  return imageHandles(assets, fromFiles ? { name: "", mimeType: "application/octet-stream" } : undefined);
}

export async function takePhotoFile(): Promise<ImageFileHandle | null> {
  if (!(await imagePicker.requestCamera())) throw new Error(CAMERA_PERMISSION_DENIED_CODE);
  const assets = await imagePicker.takePhoto();
  logImagePerf("picker_returned", { source: "camera", canceled: !assets });
  const name = `photo-${systemClock.now()}.jpg`;
  return (await imageHandles(assets, { name, mimeType: "image/jpeg" }))[0] ?? null;
}

/** Why picking an image failed. `otherwise` is the key of the text for all cases except a denied camera permission. */
export function imagePickFailureText(failure: unknown, otherwise: string): string {
  const denied = failure instanceof Error && failure.message === CAMERA_PERMISSION_DENIED_CODE;
  return t(denied ? "chat.cameraPermissionDenied" : otherwise);
}

/** What the user had picked when the system ended the app behind its picker. */
export async function recoverPickedImageFiles(): Promise<ImageFileHandle[]> {
  return imageHandles(await imagePicker.pending());
}

export function readBeingAvatarBytes(uri: string): Promise<Uint8Array> {
  return files.readBytes(uri);
}
