import { isRecord, parseJson } from "@/core/shared/json";
import { files } from "@/platform/files";
import { keyValue } from "@/platform/keyValue";
import type { CollectionTask } from "./collectionRunner";
import { COLLECTION_ARCHIVE_MAX_BYTES, type Archive } from "./gzipSnapshot";

export interface Outcome {
  result: "failed" | "not_found";
  failureCode?: string;
  failureMessage?: string;
}

/** Progress of a task, so that finished steps aren't repeated after a restart. */
export interface CollectionState {
  archive?: Archive;
  result?: Outcome;
  /** Only for people who inspect the storage: the app never reads it. */
  stage?: "copy" | "compress" | "upload" | "report";
}

type TaskName = Pick<CollectionTask, "userId" | "logDate" | "taskId">;

const PREFIX = "ostrel.diagnosticCollection.";
const root = () => files.join(files.documents, "diagnostic-collection");
export const nameOf = ({ taskId, logDate }: TaskName) => taskId || logDate;
/** Ids come from the server: escaped, they can't lead out of the folder as ".." would. */
export const folderName = (name: string) => encodeURIComponent(name).replaceAll(".", "%2E");
export const userFolder = (userId: string) => files.join(root(), folderName(userId));

export function filesOf(task: TaskName) {
  const folder = files.join(userFolder(task.userId), folderName(nameOf(task)));
  return {
    folder,
    copying: files.join(folder, "snapshot.part"),
    snapshot: files.join(folder, "snapshot.log"),
    compressing: files.join(folder, "archive.gz.part"),
    archive: files.join(folder, "archive.gz"),
  };
}

const keyOf = (task: TaskName) => `${PREFIX}${task.userId}.${nameOf(task)}`;

export async function loadState(task: TaskName): Promise<CollectionState> {
  const stored = parseJson(await keyValue.get(keyOf(task)).catch(() => null));
  if (!isRecord(stored)) return {};
  const { archive, result } = stored;
  const isWhole =
    isRecord(archive) &&
    Number.isSafeInteger(archive.size) &&
    Number(archive.size) >= 1 &&
    Number(archive.size) <= COLLECTION_ARCHIVE_MAX_BYTES &&
    /^[0-9a-f]{8}$/.test(String(archive.crc32));
  const isOutcome = isRecord(result) && (result.result === "failed" || result.result === "not_found");
  return {
    ...(isWhole && { archive: archive as unknown as Archive }),
    ...(isOutcome && { result: result as unknown as Outcome }),
  };
}

/** A failed save, such as on a full device, is ignored: at worst, a step is repeated after a restart. */
export async function saveState(task: TaskName, state: CollectionState): Promise<void> {
  await keyValue.set(keyOf(task), JSON.stringify(state)).catch(() => undefined);
}

export async function removeTask(task: TaskName): Promise<void> {
  await files.delete(filesOf(task).folder);
  await keyValue.remove(keyOf(task)).catch(() => undefined);
}
