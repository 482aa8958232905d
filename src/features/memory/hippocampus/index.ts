import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { createTurns } from "../loom/turns";
import { createAssessments } from "../personality/assessments";
import { createExchange } from "./exchange";
import { createView, isSameEntry, type HippocampusParts, type MemoryEntryRef } from "./view";

export type { HippocampusTab, HippocampusView, LoomDecision, MemoryEntryRef } from "./view";
export type Hippocampus = ReturnType<typeof createHippocampus>;

/**
 * What a being remembers and who it is, as the server last told, and what the user asks to change. It lives as long as
 * the session, and all pages of the being share it: nothing that is under way ends with a page.
 */
export function createHippocampus(parts: HippocampusParts) {
  const { beingId } = parts;
  const store = createView();
  const exchange = createExchange(parts, store);
  const { reload, follow } = exchange;
  const setRevisionEntry = (revisionEntry?: MemoryEntryRef) => store.setState({ revisionEntry });

  /** Resolves to a failure's text, or "" once the memory is gone. */
  async function removeEntry({ id, kind }: MemoryEntryRef): Promise<string> {
    const answer = await parts.ask((client) => client.deleteHippocampusEntry({ beingId, kind, entryId: id }));
    const fresh = await reload();
    // The answer may be what got lost.
    const isGone = fresh && !fresh.entries.some((entry) => isSameEntry(entry, { id, kind }));
    if (answer.kind === "failed" && !isGone) {
      return companionRPCErrorMessage(answer.failure, "hippocampus.actionFailed");
    }
    const { revisionEntry } = store.getState();
    if (revisionEntry && isSameEntry(revisionEntry, { id, kind })) setRevisionEntry();
    return "";
  }

  return {
    store,
    reload,
    follow,
    setRevisionEntry,
    removeEntry,
    ...createTurns(parts, store, exchange),
    ...createAssessments(parts, store, exchange),
  };
}
