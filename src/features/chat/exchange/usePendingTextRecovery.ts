import { eq } from "drizzle-orm";
import { useEffect, useRef } from "react";
import { companionDatabase } from "@/data/database";
import { observedQueriesSettled, observeQuery } from "@/data/database/observe";
import { messages } from "@/data/database/schema";
import { useChatDraftStore, type PendingDraft } from "@/data/drafts/chatDrafts";

/**
 * The open send of a conversation, which survives a restart. In an existing chat it ends here, as soon as its
 * message is stored on the device; the first message of a new chat ends when that chat opens.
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
  const requestId = pending?.chatId ? pending.requestId : "";
  useEffect(() => {
    if (!requestId) return;
    const stored = companionDatabase.db
      .select({ id: messages.id })
      .from(messages)
      .where(eq(messages.clientMessageId, requestId));
    return observeQuery(stored, (rows) => {
      if (rows.length === 0) return;
      useChatDraftStore.getState().clearPending(draftKey, requestId);
      void observedQueriesSettled().then(() => latest.current?.(requestId));
    });
  }, [draftKey, requestId]);
  return pending;
}
