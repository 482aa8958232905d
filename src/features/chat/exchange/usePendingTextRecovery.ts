import { useEffect, useRef } from "react";
import { observedQueriesSettled } from "@/data/database/observe";
import { useChatDraftStore, type PendingDraft } from "@/data/drafts/chatDrafts";
import { onMessageStored } from "@/data/queries/messages";

/**
 * The open send of a conversation, which survives a restart. In an existing chat it ends here, as soon as its
 * message is stored on the device; the first message of a new chat ends when that chat opens. One that came back and
 * arrives all the same leaves the composer.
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
  // One that is leaving once more is looked for again when that has ended.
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
