import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import type { LoomTurn } from "@/core/rpc/gen/companion/v1/companion_pb";
import { createRequestIds } from "@/core/shared/requestIds";
import { withRestoredText } from "@/data/drafts/chatDrafts";
import type { Exchange } from "../hippocampus/exchange";
import type { HippocampusParts, LoomDecision, ViewStore } from "../hippocampus/view";

const SEND_MS = 30_000;

const isDecided: Record<LoomDecision, (turn: LoomTurn) => boolean> = {
  confirm: ({ status }) => status === "applied",
  cancel: ({ status }) => status === "cancelled",
  undo: ({ undone }) => undone,
};

/** Sends the user's requests for changes, and their decisions about proposals. */
export function createTurns(parts: HippocampusParts, { getState: get, setState: set }: ViewStore, exchange: Exchange) {
  const { beingId, line } = parts;
  const sends = createRequestIds();

  /** Resolves with true when the server has the text, so that the composer can remove it. */
  async function send(text: string): Promise<boolean> {
    const { data, revisionEntry } = get();
    if (!text || !data || exchange.isActing() || !parts.isEditable()) return false;
    try {
      parts.checkText(text);
    } catch (failure) {
      set({ message: companionRPCErrorMessage(failure, "errors.local.serverUnavailable"), messageTab: "loom" });
      return false;
    }
    const id = sends.idFor([text, revisionEntry]);
    const about = { memoryKind: revisionEntry?.kind, memoryId: revisionEntry?.id };
    const turn = { beingId, requestId: id, version: data.version, text, language: parts.language(), ...about };
    let isWaiting = true;
    set({ pendingSend: { id, text } });
    const isHeld = await exchange.act({
      action: "loom",
      call: (client) => client.sendLoomMessage(turn, { timeoutMs: SEND_MS }),
      deadlineMs: SEND_MS,
      isDone: ({ turns }) => turns.some((turn) => turn.id === id),
      onDone() {
        sends.succeeded();
        set({ revisionEntry: undefined });
        // If the success is only discovered later, the text has already returned to the composer.
        if (!isWaiting && line.read().trim() === text) line.write("");
      },
      onRefused: sends.succeeded,
    });
    isWaiting = false;
    return isHeld;
  }

  async function decide(decision: LoomDecision, turnId: string): Promise<void> {
    const { data } = get();
    if (!data || exchange.isActing() || !parts.isEditable()) return;
    const { version } = data;
    await exchange.act({
      action: decision,
      call: (client) =>
        decision === "undo"
          ? client.undoLoomChange({ beingId, turnId, version })
          : client.resolveLoomChange({ beingId, turnId, version, decision, correctionPreviewVersion: 1 }),
      isDone: ({ turns }) => turns.some((turn) => turn.id === turnId && isDecided[decision](turn)),
    });
  }

  return {
    send,
    decide,
    /** Puts a failed turn's text back, to be sent again; what was typed since stays. */
    retry: (text: string) => line.write(withRestoredText(line.read(), text)),
  };
}
