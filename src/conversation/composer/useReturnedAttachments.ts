import { useCallback, useEffect, useRef } from "react";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import type { SendMessage } from "./useComposerSend";

/**
 * Messages that are being sent, by draft key. Kept outside the component, because the user may be in another chat when
 * a message returns.
 */
const underWay = new Map<string, { text: string; attachments: ChatAttachmentDraft[]; returnedBefore: unknown }>();

/** Adds attachments to the composer and removes them again. */
export type AttachmentStage = Record<"stage" | "unstage", (attachments: ChatAttachmentDraft[]) => void>;

/**
 * When a message fails, its text returns to the composer. This hook returns its attachments, too, and removes them
 * again if the message has arrived after all.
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
      // If nothing was returned, the same words in the draft were typed by the user.
      if (last === sent.returnedBefore || last?.text.trim() !== sent.text || last.hasArrived) return;
      staged = sent.attachments;
      stageRef.current?.stage(staged);
    };
    settle();
    return useChatDraftStore.subscribe(settle);
  }, [draftKey]);
  return { send, stageRef };
}
