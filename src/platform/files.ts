import { Directory, File, FileMode, Paths } from "expo-file-system";
import {
  createUploadTask,
  FileSystemSessionType,
  FileSystemUploadType,
  getInfoAsync,
  readDirectoryAsync,
} from "expo-file-system/legacy";
import { joinAddress } from "./fileAddress";
import type { FileHandle, Files } from "./files.types";

export type * from "./files.types";

const folderAddress = (folder: Directory) => folder.uri.replace(/\/*$/, "/");

function entryAt(uri: string): File | Directory | undefined {
  // A picker may return a "content:" address, for which `Paths.info` doesn't work.
  const isFolder = uri.startsWith("file:") && Paths.info(uri).isDirectory;
  const entry = isFolder ? new Directory(uri) : new File(uri);
  return entry.exists ? entry : undefined;
}

function requireEntry(uri: string): File | Directory {
  const entry = entryAt(uri);
  if (!entry) throw new Error("No such file or folder");
  return entry;
}

/** Deletes an existing target folder first: otherwise the source would be moved into it as a subfolder. */
function targetFor(source: File | Directory, uri: string): File | Directory {
  makeParent(uri);
  if (source instanceof File) return new File(uri);
  entryAt(uri)?.delete();
  return new Directory(uri);
}

function makeParent(uri: string): void {
  new Directory(uri.replace(/[^/]+\/*$/, "")).create({ intermediates: true, idempotent: true });
}

function openFile(uri: string): FileHandle {
  const handle = new File(uri).open(FileMode.ReadWrite);
  return {
    size: async () => handle.size ?? 0,
    async read(offset, length) {
      handle.offset = offset;
      return handle.readBytes(length);
    },
    async write(offset, bytes) {
      handle.offset = offset;
      await handle.writeBytes(bytes);
      if (handle.offset !== offset + bytes.length) throw new Error("Incomplete write");
    },
    close: async () => handle.close(),
  };
}

export const files: Files = {
  documents: folderAddress(Paths.document),
  cache: folderAddress(Paths.cache),
  temporary: folderAddress(new Directory(Paths.cache, "temporary")),
  join: joinAddress,

  // These are the library's older functions, which run on another thread. The newer classes block the JavaScript thread
  // for each single file: for seconds when the app looks through a folder of thousands at its start.
  async info(uri) {
    const found = await getInfoAsync(uri);
    return found.exists ? { size: found.size, isFolder: found.isDirectory } : undefined;
  },
  list: (folder) => readDirectoryAsync(folder).catch(() => []),
  async makeFolder(uri) {
    new Directory(uri).create({ intermediates: true, idempotent: true });
  },

  readText: (uri) => new File(uri).text(),
  async readBytes(uri, range) {
    const file = new File(uri);
    if (!range) return file.bytes();
    const handle = file.open(FileMode.ReadOnly);
    try {
      const offset = range.offset ?? 0;
      handle.offset = offset;
      return await handle.readBytes(range.length ?? Math.max(0, (handle.size ?? 0) - offset));
    } finally {
      handle.close();
    }
  },
  async writeText(uri, text) {
    makeParent(uri);
    await new File(uri).write(text);
  },
  async writeBytes(uri, bytes) {
    makeParent(uri);
    await new File(uri).write(bytes);
  },

  async move(from, to) {
    const source = requireEntry(from);
    await source.move(targetFor(source, to), { overwrite: true });
  },
  async copy(from, to) {
    const source = requireEntry(from);
    await source.copy(targetFor(source, to), { overwrite: true });
  },
  async delete(uri) {
    entryAt(uri)?.delete();
  },

  async open(uri) {
    makeParent(uri);
    const file = new File(uri);
    if (!file.exists) file.create();
    return openFile(uri);
  },
  freeSpace: async () => Paths.availableDiskSpace,

  async download(url, to, { headers, signal } = {}) {
    makeParent(to);
    const target = new File(to);
    try {
      await File.downloadFileAsync(url, target, { headers, signal, idempotent: true });
      return { status: 200 };
    } catch (error) {
      // The library throws for any other status, and names the status only in the error's text.
      const status = /\bstatus: (\d{3})\b/.exec(String(error))?.[1];
      if (status && !signal?.aborted) return { status: Number(status) };
      if (target.exists) target.delete();
      throw error;
    }
  },
  async upload(uri, url, { headers, signal } = {}) {
    if (signal?.aborted) throw new Error("upload_cancelled");
    const task = createUploadTask(url, uri, {
      httpMethod: "POST",
      uploadType: FileSystemUploadType.BINARY_CONTENT,
      sessionType: FileSystemSessionType.BACKGROUND,
      headers,
    });
    let cancelling: Promise<void> | undefined;
    const cancel = () => void (cancelling = task.cancelAsync().catch(() => undefined));
    signal?.addEventListener("abort", cancel);
    try {
      const answer = await task.uploadAsync();
      if (!answer) throw new Error("upload_cancelled");
      return { status: answer.status };
    } finally {
      signal?.removeEventListener("abort", cancel);
      await cancelling;
    }
  },
  displayUri: async (uri) => uri,
};
