import type { CompanionClient } from "@/core/rpc/client";
import { LONG_PATIENCE_MS, PATIENCE_MS } from "@/core/shared/deadline";
import { askServer } from "@/session/askServer";

/** The slowest line that a large file may take. */
const BYTES_PER_MS = 40;

/** The file's way to the server, and the time that the server reads in it. */
export const uploadPatience = (content?: Uint8Array) => LONG_PATIENCE_MS + (content?.length ?? 0) / BYTES_PER_MS;

/** Another user is signed in by now: nothing of this import may show. */
export class ImportAbandoned extends Error {}

/** A call whose answer is awaited in the middle of other steps. */
export async function askForImport<Data>(
  ask: (client: CompanionClient) => Promise<Data>,
  patienceMs = PATIENCE_MS,
): Promise<Data> {
  const answer = await askServer(ask, patienceMs);
  if (answer.kind === "answered") return answer.data;
  throw answer.kind === "ended" ? new ImportAbandoned() : answer.failure;
}
