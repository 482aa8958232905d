import { useRef, useState } from "react";
import { tellFailure } from "@/core/feedback/tellFailure";
import type { RoleplayChat } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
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
export function useChatCreation(cardId: string, onCreated: (chat: RoleplayChat) => void) {
  const [draft, setDraft] = useState<RoleplayChatDraft>();
  const [busy, run] = useOneAtATime();
  const [awaitingRetry, setAwaitingRetry] = useState(false);
  const pending = useRef<RoleplayChatDraft & { requestId: string }>(undefined);

  const ask = (next: RoleplayChatDraft) => {
    if (!pending.current) setDraft(next);
  };
  const giveUp = () => {
    pending.current = undefined;
    setAwaitingRetry(false);
    setDraft(undefined);
  };

  async function create(): Promise<void> {
    if (!(pending.current ?? draft)) return;
    const request = (pending.current ??= { ...draft!, requestId: randomUUID() });
    const answer = await askServer((client) => client.createRoleplayChat({ cardId, ...request }));
    const isKept = answer.kind === "failed" && isUnconfirmed(answer.failure);
    if (!isKept) pending.current = undefined;
    setAwaitingRetry(isKept);
    if (answer.kind === "failed") {
      tellFailure(answer.failure, "roleplay.createFailed");
    } else if (answer.kind === "answered") {
      setDraft(undefined);
      onCreated(answer.data);
    }
  }

  return { draft, busy, awaitingRetry, ask, giveUp, create: () => run(create) };
}
