/*
 * Remembers the attachments of the last send that went through sendMessage with a truthy result,
 * and hands them to whatever function stageRef holds once that send's text is back in the draft.
 * The wrapped send fills the shared ref, and the store subscription reads it and empties it when
 * the pending send ends.
 */
import { useCallback, useEffect, useRef } from "react";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore, withRestoredText } from "@/data/drafts/chatDrafts";
import type { SendMessage } from "./useComposerSend";

/** The text of a message that never arrived comes back to the composer; what was attached to it comes back with it. */
export function useReturnedAttachments(draftKey: string, sendMessage: SendMessage) {
  const stageRef = useRef<(attachments: ChatAttachmentDraft[]) => void>(null);
  const sent = useRef<ChatAttachmentDraft[]>([]);

  const send = useCallback<SendMessage>(
    async (text, attachments) => {
      const left = await sendMessage(text, attachments);
      if (left) sent.current = attachments;
      return left;
    },
    [sendMessage],
  );
  useEffect(() => {
    return useChatDraftStore.subscribe(({ pending, drafts }, before) => {
      const ended = before.pending[draftKey];
      // Edits to a draft leave the pending entry as it was and stop here.
      if (!ended || pending[draftKey] === ended) return;
      const draft = drafts[draftKey] ?? "";
      // Restoring the text a second time changes nothing if it is already in the draft.
      const isReturned = draft !== "" && withRestoredText(draft, ended.text) === draft;
      if (isReturned) stageRef.current?.(sent.current);
      sent.current = [];
    });
  }, [draftKey]);
  return { send, stageRef };
}
