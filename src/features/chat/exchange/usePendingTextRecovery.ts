import { useEffect, useRef } from "react";
import { observedQueriesSettled } from "@/data/database/observe";
import { useChatDraftStore, type PendingDraft } from "@/data/drafts/chatDrafts";
import { onMessageStored } from "@/data/queries/messages";

/**
 * Returns the conversation's open send: a message whose arrival isn't confirmed yet. It survives a restart. In an
 * existing chat, this hook closes it as soon as the message is stored on the device; the first message of a new chat is
 * closed when that chat opens. If a text has returned to the composer but its message arrives after all, the text is
 * removed from the composer.
 */
export function usePendingTextRecovery(
  draftKey: string,
  onStored?: (requestId: string) => void,
): PendingDraft | undefined {
  const pending = useChatDraftStore((state) => state.pending[draftKey]);
  const latest = useRef(onStored);
  useEffect(() => {
    latest.current = onStored;
  });
  useEffect(() => void useChatDraftStore.getState().hydrate(), []);
  // While the returned text is being sent again, its earlier send isn't watched. Watching resumes after that attempt.
  const returnedId = useChatDraftStore(({ returned, leaving }) =>
    draftKey in leaving ? undefined : returned[draftKey]?.unanswered?.requestId,
  );
  const requestId = (pending ? pending.chatId && pending.requestId : returnedId) ?? "";
  useEffect(() => {
    if (!requestId) return;
    return onMessageStored(requestId, () => {
      const { clearPending, takeArrived } = useChatDraftStore.getState();
      clearPending(draftKey, requestId);
      takeArrived(draftKey, requestId);
      void observedQueriesSettled().then(() => latest.current?.(requestId));
    });
  }, [draftKey, requestId]);
  return pending;
}
