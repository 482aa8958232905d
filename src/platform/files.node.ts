import { mkdirSync } from "node:fs";
import { cp, mkdir, open, readFile, readdir, rename, rm, stat, statfs, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { obeyFaults } from "./faults";
import { joinAddress } from "./fileAddress";
import type { FileHandle, Files } from "./files.types";
import { testDevice } from "./testDevice.node";

function folder(name: string): string {
  const path = join(testDevice.folder, name);
  mkdirSync(path, { recursive: true });
  return `${pathToFileURL(path).href}/`;
}

async function pathForWriting(uri: string): Promise<string> {
  const path = fileURLToPath(uri);
  await mkdir(dirname(path), { recursive: true });
  return path;
}

async function openFile(path: string): Promise<FileHandle> {
  await writeFile(path, "", { flag: "a" });
  const file = await open(path, "r+");
  return obeyFaults("files", {
    size: async () => (await file.stat()).size,
    async read(offset: number, length: number) {
      const bytes = new Uint8Array(length);
      const { bytesRead } = await file.read(bytes, 0, length, offset);
      return bytes.slice(0, bytesRead);
    },
    async write(offset: number, bytes: Uint8Array) {
      const { bytesWritten } = await file.write(bytes, 0, bytes.length, offset);
      if (bytesWritten !== bytes.length) throw new Error("Incomplete write");
    },
    close: () => file.close(),
  });
}

export const files: Files = {
  documents: folder("documents"),
  cache: folder("cache"),
  temporary: folder("temporary"),
  join: joinAddress,

  ...obeyFaults("files", {
    async info(uri: string) {
      const found = await stat(fileURLToPath(uri)).catch(() => undefined);
      return found && { size: found.size, isFolder: found.isDirectory() };
    },
    list: (uri: string) => readdir(fileURLToPath(uri)).catch(() => []),
    async makeFolder(uri: string) {
      await mkdir(fileURLToPath(uri), { recursive: true });
    },
    readText: (uri: string) => readFile(fileURLToPath(uri), "utf8"),
    async readBytes(uri: string, range?: { offset?: number; length?: number }) {
      const bytes = new Uint8Array(await readFile(fileURLToPath(uri)));
      const start = range?.offset ?? 0;
      return range ? bytes.slice(start, range.length === undefined ? undefined : start + range.length) : bytes;
    },
    writeText: async (uri: string, text: string) => writeFile(await pathForWriting(uri), text),
    writeBytes: async (uri: string, bytes: Uint8Array) => writeFile(await pathForWriting(uri), bytes),
    async move(from: string, to: string) {
      const target = await pathForWriting(to);
      const source = fileURLToPath(from);
      if ((await stat(source)).isDirectory()) await rm(target, { recursive: true, force: true });
      await rename(source, target);
    },
    async copy(from: string, to: string) {
      const target = await pathForWriting(to);
      const source = fileURLToPath(from);
      if ((await stat(source)).isDirectory()) await rm(target, { recursive: true, force: true });
      await cp(source, target, { recursive: true });
    },
    delete: (uri: string) => rm(fileURLToPath(uri), { recursive: true, force: true }),
    open: async (uri: string) => openFile(await pathForWriting(uri)),
    async freeSpace() {
      const { bavail, bsize } = await statfs(testDevice.folder);
      return bavail * bsize;
    },
    async download(url: string, to: string, options?: { headers?: Record<string, string>; signal?: AbortSignal }) {
      const response = await fetch(url, options);
      if (response.ok) await writeFile(await pathForWriting(to), new Uint8Array(await response.arrayBuffer()));
      return { status: response.status };
    },
    async upload(uri: string, url: string, options?: { headers?: Record<string, string>; signal?: AbortSignal }) {
      const body = await readFile(fileURLToPath(uri));
      return { status: (await fetch(url, { ...options, method: "POST", body })).status };
    },
    displayUri: async (uri: string) => uri,
  }),
};
