import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { assertUserContentAllowed } from "@/core/rpc/moderation";
import { newUserMessageID } from "@/core/rpc/protocolErrors";
import { currentSession } from "@/core/sessionGuard";
import { attachmentsForEvent, isVoiceDraft, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { homeDraftKey } from "@/data/drafts/draftKeys";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import { buildPendingUserMessage, useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { session, setSession } from "./state";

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
  const [voice] = attachments.length === 1 ? attachments.filter(isVoiceDraft) : [];
  if (!beingId || (!text && !voice)) return false;
  if (!session().accessToken) return refuse(t("errors.local.serverUnavailable"));
  if (session().creatingChat) return false;
  try {
    assertUserContentAllowed(text, ...attachments.map((draft) => (draft.upload ?? draft).fileName));
  } catch (failure) {
    return refuse(companionRPCErrorMessage(failure, "errors.local.serverUnavailable"));
  }

  const guard = currentSession();
  const draftKey = homeDraftKey(session().userId, beingId);
  const draftStore = useChatDraftStore.getState();
  await draftStore.hydrate();
  if (!guard.holds() || session().creatingChat || useChatDraftStore.getState().pending[draftKey]) return false;

  const requestId = voice?.clientAttachmentId ?? newUserMessageID();
  const realtime = useCompanionRealtimeStore.getState();
  const isMine = () => guard.holds() && session().creatingChatRequestId === requestId;
  const undo = () => {
    draftStore.clearPending(draftKey, requestId);
    if (!isMine()) return;
    realtime.setPendingNewChatMessage(null);
    setSession({ creatingChat: false, creatingChatRequestId: null });
  };
  setSession({ activeBeingId: beingId, creatingChat: true, creatingChatRequestId: requestId });
  realtime.setPendingNewChatMessage(buildPendingUserMessage(requestId, beingId, "", text, attachments));

  let sentAttachments: Awaited<ReturnType<typeof attachmentsForEvent>>;
  try {
    // What the user wrote is on the device before anything leaves it.
    await draftStore.setPending(draftKey, { requestId, text, beingId, chatId: "" });
    await Promise.all(attachments.map(storeLocalAttachmentDraft));
    sentAttachments = await attachmentsForEvent(attachments);
  } catch {
    undo();
    return guard.holds() ? refuse(t("errors.local.attachmentSaveFailed")) : false;
  }
  // Whoever has gone on to another chat meanwhile still wants it sent.
  if (!guard.holds() || useChatDraftStore.getState().pending[draftKey]?.requestId !== requestId) {
    undo();
    return false;
  }
  if (sendFirstMessage()) return true;
  undo();
  return refuse(t("errors.local.serverUnavailable"));

  function sendFirstMessage(): boolean {
    try {
      const event = {
        type: "user_message",
        id: requestId,
        being_id: beingId,
        memory_level: minorMode ? "off" : memoryLevel,
        text,
        attachments: sentAttachments,
      };
      return useCompanionRealtimeStore.getState().sendEvent?.(event) ?? false;
    } catch {
      return false;
    }
  }
}

function refuse(text: string): false {
  showFeedback({ kind: "error", text });
  return false;
}
