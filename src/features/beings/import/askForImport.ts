import type { CompanionClient } from "@/core/rpc/client";
import { LONG_PATIENCE_MS, PATIENCE_MS } from "@/core/shared/deadline";
import { askServer } from "@/session/server/askServer";

/** Upload speed of the slowest connection that is still supported. */
const BYTES_PER_MS = 40;

/**
 * How long to wait for a call that uploads a file: the upload itself, and the time that the server takes to read the
 * file.
 */
export const uploadPatience = (content?: Uint8Array) => LONG_PATIENCE_MS + (content?.length ?? 0) / BYTES_PER_MS;

/** Thrown when another user has signed in since the import began. Nothing of the import may be shown then. */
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
