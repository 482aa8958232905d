import { documentPicker } from "@/platform/documentPicker";
import { files } from "@/platform/files";
import { imagePicker } from "@/platform/imagePicker";
import { pickedImage } from "./pickedImage.testing";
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
  const { uri } = await pickedImage("unnamed");
  jest.spyOn(imagePicker, "choose").mockResolvedValue([{ uri, width: 40, height: 30 }]);
  const handle = { name: "avatar.jpg", mimeType: "image/jpeg", uri, size: 3 };
  expect(await pickImageFile()).toEqual({ ...handle, width: 40, height: 30 });

  jest.spyOn(imagePicker, "takePhoto").mockResolvedValue([{ uri }]);
  expect((await takePhotoFile())?.name).toMatch(/^photo-\d+\.jpg$/);
});

test.each([
  ["cat.jpg", "\x89PNG\r\n", "image/png"],
  ["cat.png", "RIFF\0\0\0\0WEBPVP8", "image/webp"],
  ["CAT.GIF", "GIF89a", "image/gif"],
  ["IMG_1", "\0\0\0\x18ftypheic", "image/heic"],
  ["notes.jpg", "Dear diary, today", undefined],
  ["empty.jpg", "", undefined],
])("%s that begins with %j is %s, whatever its picker says", async (name, beginning, mimeType) => {
  const picked = { ...(await pickedImage(name, beginning)), mimeType: "image/jpeg" };
  jest.spyOn(documentPicker, "choose").mockResolvedValue([picked]);
  const choice = pickImageFiles(1, "files");
  if (mimeType) expect(await choice).toMatchObject([{ name, mimeType }]);
  else await expect(choice).rejects.toThrow("upload_image_unreadable");
});

test("more images than asked for, too large ones and a refused camera fail with their codes", async () => {
  const four = await Promise.all(["a", "b", "c", "d"].map((name) => pickedImage(name)));
  const choose = jest.spyOn(imagePicker, "choose").mockResolvedValue(four);
  await expect(pickImageFiles(3)).rejects.toThrow("upload_image_count_exceeded");
  expect(await pickImageFiles()).toHaveLength(4);
  choose.mockResolvedValue([four[0]!, anAsset("nowhere", 536870913)]);
  await expect(pickImageFiles()).rejects.toThrow("upload_file_too_large");
  choose.mockResolvedValue(null);
  expect(await pickImageFiles(3)).toEqual([]);

  jest.spyOn(imagePicker, "requestCamera").mockResolvedValue(false);
  await expect(takePhotoFile()).rejects.toThrow("camera_permission_denied");
  jest.spyOn(imagePicker, "pending").mockResolvedValue([await pickedImage("kept")]);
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
