import { documentPicker } from "@/platform/documentPicker";
import { files } from "@/platform/files";
import { imagePicker } from "@/platform/imagePicker";
import {
  isChatHistoryExportFileType,
  isPersonaDocumentFileType,
  isSupportedUploadFileType,
  pickAndReadFile,
  pickFile,
  pickImageFile,
  pickImageFiles,
  recoverPickedImageFiles,
  takePhotoFile,
} from ".";

const inCache = (name: string) => `${files.cache}${name}`;
const anAsset = (name: string, size?: number) => ({ uri: inCache(name), name, size });

beforeEach(() => {
  jest.restoreAllMocks();
  jest.spyOn(console, "info").mockImplementation();
});

test.each([
  ["report.PDF ", "application/octet-stream", true, false, true],
  ["data", "Application/JSON; charset=utf-8", true, true, false],
  ["a.zip", "", false, true, false],
  ["archive.tar.gz", "", false, false, false],
  ["notes.", "text/x-notes", false, false, false],
])("%s of type %s", (name, type, upload, history, persona) => {
  expect(isSupportedUploadFileType(name, type)).toBe(upload);
  expect(isChatHistoryExportFileType(name, type)).toBe(history);
  expect(isPersonaDocumentFileType(name)).toBe(persona);
});

test("what a picker doesn't tell gets a name and a type, and the file system knows the size", async () => {
  await files.writeText(inCache("unnamed"), "12345");
  jest.spyOn(imagePicker, "choose").mockResolvedValue([{ uri: inCache("unnamed"), width: 40, height: 30 }]);
  const handle = { name: "avatar.jpg", mimeType: "image/jpeg", uri: inCache("unnamed"), size: 5 };
  expect(await pickImageFile()).toEqual({ ...handle, width: 40, height: 30 });

  jest.spyOn(imagePicker, "takePhoto").mockResolvedValue([{ uri: inCache("unnamed") }]);
  expect((await takePhotoFile())?.name).toMatch(/^photo-\d+\.jpg$/);
  jest.spyOn(documentPicker, "choose").mockResolvedValue([anAsset("unnamed")]);
  expect(await pickImageFiles(1, "files")).toMatchObject([{ mimeType: "application/octet-stream" }]);
});

test("more images than asked for, too large ones and a refused camera fail with their codes", async () => {
  const choose = jest.spyOn(imagePicker, "choose").mockResolvedValue(["a", "b", "c", "d"].map((name) => anAsset(name)));
  await expect(pickImageFiles(3)).rejects.toThrow("upload_image_count_exceeded");
  expect(await pickImageFiles()).toHaveLength(4);
  choose.mockResolvedValue([anAsset("a"), anAsset("b", 536870913)]);
  await expect(pickImageFiles()).rejects.toThrow("upload_file_too_large");
  choose.mockResolvedValue(null);
  expect(await pickImageFiles(3)).toEqual([]);

  jest.spyOn(imagePicker, "requestCamera").mockResolvedValue(false);
  await expect(takePhotoFile()).rejects.toThrow("camera_permission_denied");
  jest.spyOn(imagePicker, "pending").mockResolvedValue([anAsset("kept")]);
  expect(await recoverPickedImageFiles()).toMatchObject([{ name: "kept" }]);
});

test("a document is measured before its type counts, and before anything of it is read", async () => {
  const choose = jest.spyOn(documentPicker, "choose");
  const readBytes = jest.spyOn(files, "readBytes");
  await files.writeBytes(inCache("big.exe"), new Uint8Array(6 * 1024 * 1024));
  // The picker doesn't tell its size.
  choose.mockResolvedValue([anAsset("big.exe")]);
  await expect(pickAndReadFile()).rejects.toThrow("upload_file_too_large");
  await expect(pickFile(7 * 1024 * 1024)).rejects.toThrow("upload_file_type_unsupported");
  expect(readBytes).not.toHaveBeenCalled();

  await files.writeText(inCache("note.txt"), "hello");
  choose.mockResolvedValue([anAsset("note.txt")]);
  expect(await pickAndReadFile()).toMatchObject({ name: "note.txt", size: 5, content: "aGVsbG8=" });
  choose.mockResolvedValue(null);
  expect(await pickAndReadFile()).toBeNull();
});
