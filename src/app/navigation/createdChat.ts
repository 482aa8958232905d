import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { chatDraftKey, homeDraftKey } from "@/data/drafts/draftKeys";
import { useCompanionRealtimeStore, type RealtimeError } from "@/data/realtime/realtimeStore";
import { useAppStore } from "@/session/store";

/**
 * Called when the chat that a first message has created is on the device. Opens the chat, and moves the message into
 * it, with everything that the user has typed since.
 */
export function enterCreatedChat(requestId: string, chatId: string, beingId: string): void {
  const realtime = useCompanionRealtimeStore.getState();
  const first = realtime.pendingNewChatMessage;
  const isMine = first?.client_message_id === requestId;
  if (isMine) realtime.setPendingUserMessage(chatId, { ...first, chat_id: chatId });

  const { userId, selectChat } = useAppStore.getState();
  const opens = isAwaited(requestId, chatId, beingId);
  if (opens) selectChat(chatId, beingId);
  if (!userId) return;
  const key = homeDraftKey(userId, beingId);
  const { pending, drafts, leaving, clearPending, clearDraft, setDraft } = useChatDraftStore.getState();
  const sent = isMine ? first : pending[key]?.requestId === requestId ? pending[key] : undefined;
  clearPending(key, requestId);
  const draft = drafts[key] ?? "";
  if (!sent || !draft.trim()) return;
  const isSentText = draft.trim() === sent.text;
  if (!isSentText && (!opens || key in leaving)) return;
  clearDraft(key);
  if (!isSentText) setDraft(chatDraftKey(userId, chatId), draft);
}

/** Whether to open the new chat. A user who has opened another one since stays there: they may be typing. */
function isAwaited(requestId: string, chatId: string, beingId: string): boolean {
  const { creatingChatRequestId, activeChatId, activeBeingId } = useAppStore.getState();
  if (creatingChatRequestId === requestId) return true;
  return activeChatId ? activeChatId === chatId : !activeBeingId || activeBeingId === beingId;
}

/**
 * A first message that failed must not keep the user from starting another chat, or take them back if they have moved
 * on.
 */
export function endFailedNewChat({ request_id: requestId }: RealtimeError): void {
  if (!requestId || useAppStore.getState().creatingChatRequestId !== requestId) return;
  useAppStore.setState({ creatingChat: false, creatingChatRequestId: null });
  useCompanionRealtimeStore.getState().setPendingNewChatMessage(null);
}
