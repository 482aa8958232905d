import { useCallback, useEffect, useRef } from "react";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore, withRestoredText } from "@/data/drafts/chatDrafts";
import type { SendMessage } from "./useComposerSend";

/** What is on its way with a text, by draft key: the user may be in another chat when it comes back. */
const underWay = new Map<string, { text: string; attachments: ChatAttachmentDraft[] }>();

/** The text of a message that never arrived comes back to the composer; what was attached to it comes back with it. */
export function useReturnedAttachments(draftKey: string, sendMessage: SendMessage) {
  const stageRef = useRef<(attachments: ChatAttachmentDraft[]) => void>(null);

  const send = useCallback<SendMessage>(
    async (text, attachments) => {
      const left = await sendMessage(text, attachments);
      if (left) underWay.set(draftKey, { text, attachments });
      return left;
    },
    [draftKey, sendMessage],
  );
  useEffect(() => {
    const settle = () => {
      const { pending, drafts } = useChatDraftStore.getState();
      const sent = underWay.get(draftKey);
      if (!sent || pending[draftKey]) return;
      underWay.delete(draftKey);
      const draft = drafts[draftKey] ?? "";
      const isReturned = draft !== "" && withRestoredText(draft, sent.text) === draft;
      if (isReturned) stageRef.current?.(sent.attachments);
    };
    settle();
    return useChatDraftStore.subscribe(settle);
  }, [draftKey]);
  return { send, stageRef };
}
