import { useCallback, useEffect, useRef } from "react";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import type { SendMessage } from "./useComposerSend";

/** What is on its way with a text, by draft key: the user may be in another chat when it comes back. */
const underWay = new Map<string, { text: string; attachments: ChatAttachmentDraft[]; returnedBefore: unknown }>();

/** The text of a message that never arrived comes back to the composer; what was attached to it comes back with it. */
export function useReturnedAttachments(draftKey: string, sendMessage: SendMessage) {
  const stageRef = useRef<(attachments: ChatAttachmentDraft[]) => void>(null);

  const send = useCallback<SendMessage>(
    async (text, attachments) => {
      const returnedBefore = useChatDraftStore.getState().returned[draftKey];
      const left = await sendMessage(text, attachments);
      if (left) underWay.set(draftKey, { text, attachments, returnedBefore });
      return left;
    },
    [draftKey, sendMessage],
  );
  useEffect(() => {
    const settle = () => {
      const { pending, returned } = useChatDraftStore.getState();
      const sent = underWay.get(draftKey);
      if (!sent || pending[draftKey]) return;
      underWay.delete(draftKey);
      // The same words in the draft may as well have been typed again.
      const last = returned[draftKey];
      if (last !== sent.returnedBefore && last?.text.trim() === sent.text) stageRef.current?.(sent.attachments);
    };
    settle();
    return useChatDraftStore.subscribe(settle);
  }, [draftKey]);
  return { send, stageRef };
}
