/// <reference lib="dom.asynciterable" />
import { joinAddress } from "./fileAddress";
import type { FileHandle, Files } from "./files.types";

// The browser's private file system: it survives a reload and needs no permission.
const SCHEME = "opfs:///";
const STORE = "ostrel-files";

type Place = { parents: string[]; name: string };

function placeOf(uri: string): Place {
  if (!uri.startsWith(SCHEME)) throw new Error("Not the address of a stored file");
  const parts = uri.slice(SCHEME.length).split("/").filter(Boolean).map(decodeURIComponent);
  return { parents: parts.slice(0, -1), name: parts.at(-1) ?? "" };
}

const isAbsent = (error: unknown) =>
  error instanceof DOMException && (error.name === "NotFoundError" || error.name === "TypeMismatchError");

function orAbsent<T>(found: Promise<T>): Promise<T | undefined> {
  return found.catch((error: unknown) => {
    if (isAbsent(error)) return undefined;
    throw error;
  });
}

async function folderAt(names: string[], create: boolean): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory();
  for (const name of [STORE, ...names]) folder = await folder.getDirectoryHandle(name, { create });
  return folder;
}

async function fileAt({ parents, name }: Place, create = false): Promise<FileSystemFileHandle> {
  return (await folderAt(parents, create)).getFileHandle(name, { create });
}

/** The content of a stored file or of a file that a picker returned. */
async function blobAt(uri: string): Promise<Blob> {
  if (uri.startsWith(SCHEME)) return (await fileAt(placeOf(uri))).getFile();
  return (await fetch(uri)).blob();
}

/** The browser replaces the file only when the writer closes, so a reload before that leaves the old content. */
async function replaceContent(uri: string, content: string | Uint8Array | Blob): Promise<void> {
  const writer = await (await fileAt(placeOf(uri), true)).createWritable();
  await writer.write(content as FileSystemWriteChunkType);
  await writer.close();
}

async function bytesOf(blob: Blob): Promise<Uint8Array> {
  return new Uint8Array(await blob.arrayBuffer());
}

async function copy(from: string, to: string): Promise<void> {
  const isFolder = (await files.info(from))?.isFolder;
  if (!isFolder) return replaceContent(to, await blobAt(from));
  await files.delete(to);
  await files.makeFolder(to);
  for (const name of await files.list(from)) await copy(joinAddress(from, name), joinAddress(to, name));
}

function openFile(file: FileSystemFileHandle): FileHandle {
  return {
    size: async () => (await file.getFile()).size,
    read: async (offset, length) => bytesOf((await file.getFile()).slice(offset, offset + length)),
    async write(position, bytes) {
      const writer = await file.createWritable({ keepExistingData: true });
      await writer.write({ type: "write", position, data: bytes as Uint8Array<ArrayBuffer> });
      await writer.close();
    },
    close: async () => undefined,
  };
}

export const files: Files = {
  documents: `${SCHEME}documents/`,
  cache: `${SCHEME}cache/`,
  temporary: `${SCHEME}temporary/`,
  join: joinAddress,

  async info(uri) {
    if (!uri.startsWith(SCHEME)) return { size: (await blobAt(uri)).size, isFolder: false };
    const place = placeOf(uri);
    const file = await orAbsent(fileAt(place).then((handle) => handle.getFile()));
    if (file) return { size: file.size, isFolder: false };
    const folder = await orAbsent(folderAt([...place.parents, place.name], false));
    return folder && { size: 0, isFolder: true };
  },
  async list(uri) {
    const { parents, name } = placeOf(uri);
    const folder = await orAbsent(folderAt([...parents, name], false));
    const names: string[] = [];
    if (folder) for await (const child of folder.keys()) names.push(child);
    return names;
  },
  async makeFolder(uri) {
    const { parents, name } = placeOf(uri);
    await folderAt([...parents, name], true);
  },

  readText: async (uri) => (await blobAt(uri)).text(),
  async readBytes(uri, { offset = 0, length } = {}) {
    const blob = await blobAt(uri);
    return bytesOf(blob.slice(offset, length === undefined ? undefined : offset + length));
  },
  writeText: replaceContent,
  writeBytes: replaceContent,

  async move(from, to) {
    await copy(from, to);
    await files.delete(from);
  },
  copy,
  async delete(uri) {
    const { parents, name } = placeOf(uri);
    await orAbsent(folderAt(parents, false).then((folder) => folder.removeEntry(name, { recursive: true })));
  },

  open: async (uri) => openFile(await fileAt(placeOf(uri), true)),
  async freeSpace() {
    const { quota = 0, usage = 0 } = await navigator.storage.estimate();
    return quota - usage;
  },

  async download(url, to, { headers, signal } = {}) {
    const response = await fetch(url, { headers, signal });
    if (response.ok) await replaceContent(to, await response.blob());
    return { status: response.status };
  },
  async upload(uri, url, { headers, signal } = {}) {
    return { status: (await fetch(url, { method: "POST", headers, signal, body: await blobAt(uri) })).status };
  },
  displayUri: async (uri) => (uri.startsWith(SCHEME) ? URL.createObjectURL(await blobAt(uri)) : uri),
};
