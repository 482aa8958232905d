import { createSerialQueue } from "@/core/shared/async";
import { parseJson, parseRecord, type JsonRecord } from "@/core/shared/json";
import { breathe } from "@/platform/clock";
import { files } from "@/platform/files";
import { keyValue } from "@/platform/keyValue";

interface StoredFile {
  /** An address that images and players can show. */
  uri: string;
  size: number;
  /** The parsed content, if the file describes another one. */
  record?: JsonRecord;
}

interface NewFile {
  /** Names the partial file. */
  stem: string;
  /** Fills the partial file, checks it and gives the name that it gets; a failure leaves nothing behind. */
  write(partial: string, signal: AbortSignal): Promise<string>;
  /**
   * The address of the file if it exists already, or "". If several callers save the same file, the first one's is
   * used.
   */
  existing?(): string;
  /** The error code if the folder is emptied while the file is being saved. */
  interrupted: string;
  /** The parsed content, if the file describes another one. */
  record?: JsonRecord;
}

/** How many files are read before the screen may draw again. */
const FILES_PER_TURN = 100;

/**
 * A folder for one kind of the account's media. What it holds is read once, when the app starts, and known from then
 * on, so that lists can ask for their files on every draw.
 */
export function createMediaFolder(name: string, { records = /^$/ }: { records?: RegExp } = {}) {
  const folder = files.join(files.documents, name);
  const addressOf = (fileName: string) => files.join(folder, fileName);
  // Changes to the folder run one after another. The first one reads the folder.
  const inTurn = createSerialQueue<"disk">();
  let partialFiles = 0;
  /** The state of the folder until the next reset, which replaces it. */
  let life = { stored: new Map<string, StoredFile>(), reset: new AbortController() };

  const leftBehind = `ostrel_media_left_behind_${name}`;
  const deleteLeftBehind = async () => {
    const names = parseJson((await keyValue.get(leftBehind)) ?? "[]");
    if (!Array.isArray(names) || names.length === 0) return;
    await Promise.all(names.map((fileName) => files.delete(addressOf(String(fileName)))));
    await keyValue.remove(leftBehind);
  };

  const readFolder = async ({ stored }: typeof life) => {
    await deleteLeftBehind().catch((error: unknown) =>
      console.warn("[media] left behind", { folder: name, error: String(error) }),
    );
    // Files that were being saved when the app ended.
    await files.delete(addressOf("partial"));
    const names = await files.list(folder);
    for (let start = 0; start < names.length; start += FILES_PER_TURN) {
      const look = async (fileName: string) => {
        const address = addressOf(fileName);
        const info = await files.info(address);
        // An empty file lost its content when the power went; like a missing one, it is fetched again.
        if (!info?.size || info.isFolder) return;
        const record = records.test(fileName) ? parseRecord(await files.readText(address)) : undefined;
        stored.set(fileName, { uri: await files.displayUri(address), size: info.size, record });
      };
      await Promise.allSettled(names.slice(start, start + FILES_PER_TURN).map(look));
      await breathe();
    }
  };
  const loaded = inTurn("disk", () => readFolder(life)).catch((error: unknown) =>
    // Its files count as missing and are fetched again.
    console.warn("[media] folder unreadable", { folder: name, error: String(error) }),
  );

  async function save({ stem, write, existing = () => "", interrupted, record }: NewFile): Promise<string> {
    const { stored, reset } = life;
    const partial = files.join(folder, "partial", `${stem}-${++partialFiles}.part`);
    try {
      // A folder that is being emptied must not get new files.
      await inTurn("disk", async () => undefined);
      if (existing()) return existing();
      const fileName = await write(partial, reset.signal);
      const size = (await files.info(partial))?.size ?? 0;
      const placed = await inTurn("disk", async () => {
        if (reset.signal.aborted) throw new Error(interrupted);
        if (existing()) return existing();
        await files.move(partial, addressOf(fileName));
        const uri = await files.displayUri(addressOf(fileName));
        stored.set(fileName, { uri, size, record });
        return uri;
      });
      if (reset.signal.aborted) throw new Error(interrupted);
      return placed;
    } catch (error) {
      throw reset.signal.aborted ? new Error(interrupted) : error;
    } finally {
      await files.delete(partial).catch(() => undefined);
    }
  }

  return {
    /** Settles when the folder's files are known. */
    loaded,
    find: (fileName: string): StoredFile | undefined => life.stored.get(fileName),
    save,
    async saveRecord(fileName: string, record: JsonRecord, interrupted: string): Promise<void> {
      const write = async (partial: string) => {
        await files.writeText(partial, JSON.stringify(record));
        return fileName;
      };
      await save({ stem: fileName, write, interrupted, record });
    },
    async remove(fileNames: string[]): Promise<void> {
      for (const fileName of fileNames) life.stored.delete(fileName);
      await inTurn("disk", () => Promise.all(fileNames.map((fileName) => files.delete(addressOf(fileName)))));
    },
    /** Deletes all files and cancels those that are being saved. */
    clear(): Promise<void> {
      life.reset.abort();
      life = { stored: new Map(), reset: new AbortController() };
      return inTurn("disk", async () => {
        try {
          await files.delete(folder);
        } catch (error) {
          // The files belong to the last user: the next start tries again to delete them.
          await keyValue.set(leftBehind, JSON.stringify(await files.list(folder)));
          throw error;
        }
      });
    },
  };
}
