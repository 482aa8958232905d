import type { CompanionClient } from "@/core/rpc/client";
import { hadNoAnswer } from "@/core/rpc/failureTexts";
import type { PersonaImportDraft } from "@/core/rpc/gen/companion/v1/companion_pb";
import { systemClock } from "@/platform/clock";
import { askForImport, uploadPatience } from "./askForImport";
import type { PersonaDraft } from "./importStores";

const PERSONA_DRAFT_POLL_INTERVAL_MS = 2000;
const PERSONA_DRAFT_TIMEOUT_MS = 175_000;

/** Reads a document on the server and waits until it has become a draft. Fails with the reason code of the analysis. */
export async function previewPersonaDraft(fileName: string, content: Uint8Array<ArrayBuffer>): Promise<PersonaDraft> {
  const upload = (client: CompanionClient) => client.previewPersonaImport({ fileName, content });
  const first = await askForImport(upload, uploadPatience(content));
  const draft = first.status === "running" ? await waitForPersonaDraft(first.recordId) : readable(first);
  const { name, description, instruction, sourceChars, truncated } = draft;
  return { fileName, name, description, instruction, sourceChars: Number(sourceChars), truncated };
}

async function waitForPersonaDraft(recordId: string): Promise<PersonaImportDraft> {
  const deadline = systemClock.now() + PERSONA_DRAFT_TIMEOUT_MS;
  while (systemClock.now() < deadline) {
    await new Promise<void>((resolve) => systemClock.setTimeout(resolve, PERSONA_DRAFT_POLL_INTERVAL_MS));
    const draft = await askForImport((client) => client.getPersonaImportDraft({ recordId })).catch(unlessUnheard);
    if (draft && readable(draft).status === "ready") return draft;
  }
  throw new Error("persona.importTimeout");
}

/** Ignores a lost connection: the analysis continues on the server, and the user pays for it. */
function unlessUnheard(failure: unknown): undefined {
  if (!hadNoAnswer(failure)) throw failure;
}

/**
 * Throws for a failed analysis, so that its empty draft never reaches a being. Even the first answer may report a
 * failure.
 */
function readable(draft: PersonaImportDraft): PersonaImportDraft {
  if (draft.status === "failed") throw new Error(draft.failureReason || "persona.importFailed");
  return draft;
}
