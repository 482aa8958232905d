export * from "./uploadLimits";
export { pickAndReadFile, pickFile } from "./documentFile";
export type { FileHandle } from "./fileHandle";
export {
  imagePickFailureText,
  pickImageFile,
  pickImageFiles,
  readBeingAvatarBytes,
  recoverPickedImageFiles,
  takePhotoFile,
  type ImageFileHandle,
} from "./imageFiles";
export { logImagePerf, startTimer } from "./imagePerf";
export { isLeftOverPick, useRecoverableImagePicker } from "./useRecoverableImagePicker";
