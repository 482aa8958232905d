import { useRef, useState } from "react";
import { tellFailure } from "@/core/feedback/tellFailure";
import type { RoleplayChat } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { randomUUID } from "@/platform/crypto";
import { askServer } from "@/session/server/askServer";
import { isUnconfirmed } from "../conversation/pending";

/** A new chat, or with a source a branch: a copy of that chat through one message. */
interface RoleplayChatDraft {
  sourceChatId: string;
  throughMessageId: bigint;
}

type Request = RoleplayChatDraft & { requestId: string };

/**
 * Creates chats of a card after the user has confirmed it. If the answer gets lost, the request is kept for the next
 * try. If the user cancels instead, a chat that was created after all appears in the card's list.
 */
export function useChatCreation(cardId: string, onCreated: (chat: RoleplayChat) => void) {
  const [draft, setDraft] = useState<RoleplayChatDraft>();
  const [busy, setBusy] = useState(false);
  const [awaitingRetry, setAwaitingRetry] = useState(false);
  const pending = useRef<Request>(undefined);
  /** A ref, because a second quick tap can come before `busy` is drawn. */
  const running = useRef<Request>(undefined);

  const ask = (next: RoleplayChatDraft) => {
    if (!pending.current) setDraft(next);
  };
  const giveUp = () => {
    pending.current = undefined;
    running.current = undefined;
    setBusy(false);
    setAwaitingRetry(false);
    setDraft(undefined);
  };

  async function create(): Promise<void> {
    if (running.current || !(pending.current ?? draft)) return;
    const request = (pending.current ??= { ...draft!, requestId: randomUUID() });
    running.current = request;
    setBusy(true);
    const answer = await askServer((client) => client.createRoleplayChat({ cardId, ...request }));
    if (running.current !== request) return;
    const isKept = answer.kind === "failed" && isUnconfirmed(answer.failure);
    if (answer.kind === "failed") {
      running.current = undefined;
      if (!isKept) pending.current = undefined;
      setBusy(false);
      setAwaitingRetry(isKept);
      return void tellFailure(answer.failure, "roleplay.createFailed");
    }
    giveUp();
    if (answer.kind === "answered") onCreated(answer.data);
  }

  return { draft, busy, awaitingRetry, ask, giveUp, create };
}
