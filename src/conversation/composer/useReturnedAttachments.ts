import { useCallback, useEffect, useRef } from "react";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import type { SendMessage } from "./useComposerSend";

/** What is on its way with a text, by draft key: the user may be in another chat when it comes back. */
const underWay = new Map<string, { text: string; attachments: ChatAttachmentDraft[]; returnedBefore: unknown }>();

/** What the composer takes back, and gives away again. */
export type AttachmentStage = Record<"stage" | "unstage", (attachments: ChatAttachmentDraft[]) => void>;

/**
 * The text of a message that never arrived comes back to the composer; what was attached to it comes back with it, and
 * goes with it should it have arrived after all.
 */
export function useReturnedAttachments(draftKey: string, sendMessage: SendMessage) {
  const stageRef = useRef<AttachmentStage>(null);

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
    let staged: ChatAttachmentDraft[] = [];
    const settle = () => {
      const { pending, returned } = useChatDraftStore.getState();
      const last = returned[draftKey];
      if (last?.hasArrived && staged.length > 0) {
        stageRef.current?.unstage(staged);
        staged = [];
      }
      const sent = underWay.get(draftKey);
      if (!sent || pending[draftKey]) return;
      underWay.delete(draftKey);
      // The same words in the draft may as well have been typed again.
      if (last === sent.returnedBefore || last?.text.trim() !== sent.text || last.hasArrived) return;
      staged = sent.attachments;
      stageRef.current?.stage(staged);
    };
    settle();
    return useChatDraftStore.subscribe(settle);
  }, [draftKey]);
  return { send, stageRef };
}
