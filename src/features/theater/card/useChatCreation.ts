import { useRef, useState } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { randomUUID } from "@/platform/crypto";
import { askServer } from "@/session/askServer";
import { isUnconfirmed } from "../conversation/pending";

/** A new chat, or with a source a branch: a copy of that chat through one message. */
interface RoleplayChatDraft {
  sourceChatId: string;
  throughMessageId: bigint;
}

/**
 * Creates chats of a card once they are confirmed. One that may have been created keeps its request for the next try;
 * whoever gives up instead finds it among the card's chats.
 */
export function useChatCreation(cardId: string, onCreated: (chatId: string) => void) {
  const [draft, setDraft] = useState<RoleplayChatDraft>();
  const [busy, setBusy] = useState(false);
  const [awaitingRetry, setAwaitingRetry] = useState(false);
  const pending = useRef<RoleplayChatDraft & { requestId: string }>(undefined);
  const isCreating = useRef(false);

  const ask = (next: RoleplayChatDraft) => {
    if (!isCreating.current && !pending.current) setDraft(next);
  };
  const giveUp = () => {
    pending.current = undefined;
    setAwaitingRetry(false);
    setDraft(undefined);
  };

  async function create(): Promise<void> {
    if (isCreating.current || !(pending.current ?? draft)) return;
    const request = (pending.current ??= { ...draft!, requestId: randomUUID() });
    isCreating.current = true;
    setBusy(true);
    const answer = await askServer((client) => client.createRoleplayChat({ cardId, ...request }));
    const isKept = answer.kind === "failed" && isUnconfirmed(answer.failure);
    if (!isKept) pending.current = undefined;
    setAwaitingRetry(isKept);
    if (answer.kind === "failed") {
      showFeedback({ kind: "error", text: companionRPCErrorMessage(answer.failure, "roleplay.createFailed") });
    } else if (answer.kind === "answered") {
      setDraft(undefined);
      onCreated(answer.data.id);
    }
    isCreating.current = false;
    setBusy(false);
  }

  return { draft, busy, awaitingRetry, ask, giveUp, create };
}
