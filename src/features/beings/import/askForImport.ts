import type { CompanionClient } from "@/core/rpc/client";
import { askServer } from "@/session/askServer";

/** A large export on a slow line takes its time, and then the server reads it. */
const UPLOAD_MS = 10 * 60_000;

/** Another user is signed in by now: nothing of this import may show. */
export class ImportAbandoned extends Error {}

/** A call whose answer is awaited in the middle of other steps. */
export async function askForImport<Data>(ask: (client: CompanionClient) => Promise<Data>): Promise<Data> {
  const answer = await askServer(ask, UPLOAD_MS);
  if (answer.kind === "answered") return answer.data;
  throw answer.kind === "ended" ? new ImportAbandoned() : answer.failure;
}
