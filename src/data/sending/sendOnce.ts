import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { newUserMessageID } from "@/core/rpc/protocolErrors";
import { currentSession } from "@/core/sessionGuard";
import { attachmentsForEvent, voiceIn, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";

interface LongChatMessage {
  requestId: string;
  /** The draft under which the open send is recorded; empty for chats that record none. */
  draftKey: string;
  beingId: string;
  /** Empty when the message opens a new chat. */
  chatId: string;
  text: string;
  attachments: ChatAttachmentDraft[];
  /** Further fields of the message to the server. */
  details?: Record<string, unknown>;
}

/** "withdrawn": the user has stopped it or signed out meanwhile. */
type SendResult = "sent" | "withdrawn" | { failure: string };

interface Sending {
  /** Resolves once the live connection is open; fails if it can't be opened. */
  connect(): Promise<void>;
  isWanted?(): boolean;
}

const idsOf = (attachments: ChatAttachmentDraft[]) => attachments.map(({ clientAttachmentId }) => clientAttachmentId);

/**
 * The id by which the server recognises a repeated message. A recording uses its own id. A text that came back without
 * an answer from the server keeps its id, because it may have arrived all the same. After a restart, such a text comes
 * back without its files.
 */
export function requestIdOf(message: Pick<LongChatMessage, "draftKey" | "text" | "attachments" | "details">): string {
  const { draftKey, text, attachments, details } = message;
  const voice = voiceIn(attachments);
  if (voice) return voice.clientAttachmentId;
  const sent = useChatDraftStore.getState().returned[draftKey]?.unanswered;
  const isKnown =
    sent?.text === text &&
    sent.details === JSON.stringify(details) &&
    idsOf(attachments).every((id) => sent.files?.includes(id));
  return isKnown ? sent.requestId : newUserMessageID();
}

/**
 * The steps that bring a message to the server exactly once. Text and files are stored on the device first, so that the
 * app can ask about the open send after a restart or a lost answer. A message that the user has withdrawn meanwhile
 * isn't sent. If the message wasn't sent, its open send is deleted.
 */
export async function sendOnce(
  message: LongChatMessage,
  { connect, isWanted = () => true }: Sending,
): Promise<SendResult> {
  const { requestId, draftKey, beingId, chatId, text, attachments, details } = message;
  const session = currentSession();
  const drafts = useChatDraftStore.getState;
  const isStillWanted = () =>
    // After a sign-out the websocket may already be the next user's.
    session.holds() && isWanted() && (!draftKey || drafts().pending[draftKey]?.requestId === requestId);

  async function send(): Promise<SendResult> {
    let files;
    try {
      const sent = { requestId, text, beingId, chatId, files: idsOf(attachments), details: JSON.stringify(details) };
      if (draftKey) await drafts().setPending(draftKey, sent);
      await Promise.all(attachments.map(storeLocalAttachmentDraft));
      files = await attachmentsForEvent(attachments);
    } catch {
      return session.holds() ? { failure: t("errors.local.attachmentSaveFailed") } : "withdrawn";
    }
    const unavailable = { failure: t("errors.local.serverUnavailable") };
    const isConnected = await connect().then(
      () => true,
      () => false,
    );
    if (!isStillWanted()) return "withdrawn";
    if (!isConnected) return unavailable;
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
      return useCompanionRealtimeStore.getState().sendEvent?.(event) ? "sent" : unavailable;
    } catch (failure) {
      // The connection may have brought new content rules since the text was checked.
      return { failure: companionRPCErrorMessage(failure, "errors.local.serverUnavailable") };
    }
  }

  const result = await send();
  if (result !== "sent" && draftKey) drafts().clearPending(draftKey, requestId);
  return result;
}
