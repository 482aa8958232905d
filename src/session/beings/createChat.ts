import { tellOfMessage } from "@/core/feedback/messageWord";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { refuseForbiddenContent } from "@/core/rpc/moderation";
import { currentSession } from "@/core/sessionGuard";
import { voiceIn, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { homeDraftKey } from "@/data/drafts/draftKeys";
import { buildPendingUserMessage, useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { requestIdOf, sendOnce } from "@/data/sending/sendOnce";
import { requireConnection } from "../server/connection";
import { session, setSession } from "../state";

/**
 * Sends the first message of a new chat. The chat has no id until the server makes it and answers with
 * `open_chat`; until then the message stands on the being's home. True once the message has left.
 */
export async function createChat(
  being: string,
  draftText: string,
  memoryLevel: string,
  drafts: ChatAttachmentDraft[] = [],
): Promise<boolean> {
  const beingId = being.trim();
  const text = draftText.trim();
  const minorMode = session().me?.minorModeEnabled ?? false;
  const attachments = minorMode ? [] : drafts;
  const voice = voiceIn(attachments);
  if (!beingId || (!text && !voice)) return false;
  if (session().creatingChat) return false;
  try {
    refuseForbiddenContent(text, ...attachments.map((draft) => (draft.upload ?? draft).fileName));
  } catch (failure) {
    return refuse(companionRPCErrorMessage(failure, "errors.local.serverUnavailable"));
  }

  const guard = currentSession();
  const draftKey = homeDraftKey(session().userId, beingId);
  const draftStore = useChatDraftStore.getState();
  await draftStore.hydrate();
  if (!guard.holds() || session().creatingChat || useChatDraftStore.getState().pending[draftKey]) return false;

  const details = { memory_level: minorMode ? "off" : memoryLevel };
  const requestId = requestIdOf({ draftKey, text, attachments, details });
  const realtime = useCompanionRealtimeStore.getState();
  setSession({ activeBeingId: beingId, creatingChat: true, creatingChatRequestId: requestId });
  realtime.setPendingNewChatMessage(buildPendingUserMessage(requestId, beingId, "", text, attachments));

  // The message is sent even if the user has gone on to another chat meanwhile.
  const result = await sendOnce(
    { requestId, draftKey, beingId, chatId: "", text, attachments, details },
    { connect: requireConnection },
  );
  if (result === "sent") return true;
  if (guard.holds() && session().creatingChatRequestId === requestId) {
    realtime.setPendingNewChatMessage(null);
    setSession({ creatingChat: false, creatingChatRequestId: null });
  }
  return result === "withdrawn" ? false : refuse(result.failure);
}

function refuse(text: string): false {
  tellOfMessage(text);
  return false;
}
