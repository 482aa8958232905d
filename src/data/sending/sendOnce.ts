import { newUserMessageID } from "@/core/rpc/protocolErrors";
import { currentSession } from "@/core/sessionGuard";
import { attachmentsForEvent, isVoiceDraft, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";

interface OutgoingMessage {
  requestId: string;
  /** Where the open send is recorded; empty for chats that keep none. */
  draftKey: string;
  beingId: string;
  /** Empty when the message opens a new chat. */
  chatId: string;
  text: string;
  attachments: ChatAttachmentDraft[];
  /** What the server is told besides. */
  details?: Record<string, unknown>;
}

/** "withdrawn": the user has stopped it or signed out meanwhile. The others are keys of what the user reads. */
type SendResult = "sent" | "withdrawn" | "errors.local.attachmentSaveFailed" | "errors.local.serverUnavailable";

/** A recording keeps its own id, by which the server knows it however often it comes. */
export function newRequestId(attachments: ChatAttachmentDraft[]): string {
  const [only] = attachments;
  return attachments.length === 1 && only && isVoiceDraft(only) ? only.clientAttachmentId : newUserMessageID();
}

/**
 * The steps that bring a message to the server exactly once. Text and files are on the device before anything leaves it,
 * so that after a kill or a lost answer the app can ask about the open send; and nothing is handed to the websocket that
 * isn't wanted any more by then. Unless it is sent, no open send stays.
 */
export async function sendOnce(message: OutgoingMessage, isWanted = () => true): Promise<SendResult> {
  const { requestId, draftKey, beingId, chatId, text, attachments, details } = message;
  const session = currentSession();
  const drafts = useChatDraftStore.getState;
  const isStillWanted = () =>
    // After a sign-out the websocket may already be the next user's.
    session.holds() && isWanted() && (!draftKey || drafts().pending[draftKey]?.requestId === requestId);

  async function send(): Promise<SendResult> {
    let files;
    try {
      if (draftKey) await drafts().setPending(draftKey, { requestId, text, beingId, chatId });
      await Promise.all(attachments.map(storeLocalAttachmentDraft));
      files = await attachmentsForEvent(attachments);
    } catch {
      return session.holds() ? "errors.local.attachmentSaveFailed" : "withdrawn";
    }
    if (!isStillWanted()) return "withdrawn";
    const chat = chatId ? { chat_id: chatId } : {};
    const event = {
      type: "user_message",
      id: requestId,
      being_id: beingId,
      ...chat,
      ...details,
      text,
      attachments: files,
    };
    try {
      if (useCompanionRealtimeStore.getState().sendEvent?.(event)) return "sent";
    } catch {
      // The content rules changed since they were asked.
    }
    return "errors.local.serverUnavailable";
  }

  const result = await send();
  if (result !== "sent" && draftKey) drafts().clearPending(draftKey, requestId);
  return result;
}
