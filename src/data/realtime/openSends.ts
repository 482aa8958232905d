import { eq } from "drizzle-orm";
import { tellOfMessage } from "@/core/feedback/messageWord";
import { protocolErrorDisplayMessage, protocolErrorMessage } from "@/core/rpc/protocolErrors";
import { textOf } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { messages } from "@/data/database/schema";
import { useChatDraftStore, type PendingDraft } from "@/data/drafts/chatDrafts";
import { isDraftOf } from "@/data/drafts/draftKeys";
import { systemClock } from "@/platform/clock";
import { reach, syncFailed, type RealtimeLink } from "./link";
import { useCompanionRealtimeStore, type RealtimeError } from "./realtimeStore";
import type { Replies } from "./replies";
import { outcomeOfSend, type SendOutcome } from "./sendOutcome";
import type { RealtimeContent } from "./transport";
import { endVoiceWait } from "./voiceReceipts";

const realtime = useCompanionRealtimeStore.getState;
const drafts = useChatDraftStore.getState;

const NOT_RECEIVED = "chat_request_not_received";

/** The messages that the server hasn't confirmed yet: each ends stored there, or with its text back in the composer. */
export function createOpenSends(link: RealtimeLink, replies: Replies) {
  /** Asks the server about every open send, because answers on the earlier connection are lost. */
  async function askAboutAll(): Promise<void> {
    const asked = link.connection();
    await drafts().hydrate();
    if (asked !== link.connection() || !link.isLive()) return;
    for (const [key, { requestId }] of Object.entries(drafts().pending)) {
      // Only this user's sends: asked about another user's message, the server would say that it doesn't have it.
      if (isDraftOf(link.userId, key) && !drafts().preparingRequestIds.has(requestId)) ask(requestId);
    }
  }

  function ask(requestId: string): boolean {
    return realtime().sendEvent?.({ type: "chat_request_status", id: requestId }) ?? false;
  }

  async function receiveStatus(content: RealtimeContent): Promise<void> {
    const { status } = content;
    const requestId = textOf(content.request_id);
    const open = openSends(requestId)[0];
    if (!open || (status !== "active" && status !== "ended")) return;
    const [key, draft] = open;
    const asked = link.connection();
    let stored;
    try {
      await reach(link, content.required_revision);
      [stored] = await companionDatabase.db
        .select({ chatId: messages.chatId })
        .from(messages)
        .where(eq(messages.clientMessageId, requestId));
    } catch (failure) {
      // The send stays open and is asked about again once the device has caught up.
      if (asked === link.connection()) syncFailed(link, "chat_request_status", failure, {});
      return;
    }
    if (asked !== link.connection() || !link.isLive() || drafts().pending[key]?.requestId !== requestId) return;
    const outcome = outcomeOfSend({ kind: "status", active: status === "active", stored: Boolean(stored) });
    if (!outcome.isSettled) return;

    replies.flush();
    if (outcome.returnsText) drafts().restoreDraft(key, draft.text, draft);
    realtime().clearPendingUserMessage(draft.chatId, requestId);
    if (status === "ended") replies.endRequest(draft.chatId, requestId);
    if (!draft.chatId) settleNewChat(key, draft, stored?.chatId ?? undefined, content);
    drafts().clearPending(key, requestId);
    // The voice input tells the user itself that a recording wasn't received.
    if (outcome.returnsText && !endVoiceWait(requestId)) tellOfMessage(protocolErrorMessage(NOT_RECEIVED));
  }

  function settleNewChat(key: string, draft: PendingDraft, chatId: string | undefined, answer: RealtimeContent): void {
    const { requestId, beingId, text } = draft;
    if (chatId) {
      link.handlers().onOpenChat?.({
        type: "open_chat",
        action_id: `recovery-${requestId}`,
        request_id: requestId,
        being_id: beingId,
        chat_id: chatId,
        required_revision: answer.required_revision as number,
        created_at: systemClock.now(),
      });
      if (drafts().drafts[key]?.trim() === text) drafts().clearDraft(key);
    } else {
      link.handlers().onRequestFailed?.({
        type: "error",
        code: NOT_RECEIVED,
        request_target: "chat",
        request_id: requestId,
        being_id: beingId,
        message: "",
        message_persisted: false,
      });
    }
    if (realtime().pendingNewChatMessage?.client_message_id === requestId) realtime().setPendingNewChatMessage(null);
  }

  function receiveError(error: RealtimeError): void {
    const requestId = error.request_id?.trim() ?? "";
    const chatId = error.chat_id?.trim() ?? "";
    const isChatRequest = error.request_target === "chat";
    const sends = isChatRequest && requestId ? openSends(requestId) : [];
    let kept = error.message_persisted;
    // An error that doesn't say whether the message was stored: the server can be asked, or else it counts as lost.
    if (typeof kept !== "boolean") kept = sends.length > 0 && ask(requestId) ? undefined : false;
    const outcome = outcomeOfSend({ kind: "error", kept, code: error.code });

    for (const [key, draft] of outcome.isSettled ? sends : []) {
      // Both changes are stored in one write, so that the text isn't lost if the app is killed.
      if (outcome.returnsText) drafts().restoreDraft(key, draft.text);
      drafts().clearPending(key, requestId);
    }
    // If the content of a recording was refused, `rejectChatVoiceReceipt` ends the waits, once the recording is
    // deleted.
    if (outcome.returnsText && !error.code.startsWith("APP-CONTENT")) endVoiceWait(requestId);
    const message = protocolErrorDisplayMessage(error);
    if (!chatId || !isChatRequest) {
      realtime().setLastError(message);
      if (isChatRequest) tellOfMessage(message);
    } else {
      if (!requestId || replies.concernsCurrentRequest(chatId, requestId)) {
        const failureStage = error.failure_stage?.trim() ?? "";
        const retryable = error.retryable === true;
        realtime().setChatError(chatId, "");
        realtime().setReplyFailure(chatId, { ...error, requestId, message, retryable, failureStage });
        realtime().setChatUI(chatId, { typing: false });
      }
      replies.drop(chatId, requestId);
      settleShownCopy(chatId, requestId, outcome, sends.length > 0);
    }
    link.handlers().onRequestFailed?.(error);
  }

  function settleShownCopy(chatId: string, requestId: string, outcome: SendOutcome, isTextReturned: boolean): void {
    const copy = realtime().pendingUserMessageByChatId[chatId];
    if (!requestId || copy?.client_message_id !== requestId) return;
    realtime().setPendingUserMessage(
      chatId,
      outcome.shownCopy === "goes" ? null : { ...copy, delivery_status: "failed" },
    );
    // Where no open send was recorded, the composer has to be handed the text.
    if (outcome.returnsText && !isTextReturned) realtime().setFailedDraft(chatId, copy.text);
  }

  return { askAboutAll, receiveStatus, receiveError };
}

function openSends(requestId: string): [key: string, draft: PendingDraft][] {
  return Object.entries(drafts().pending).filter(([, draft]) => draft.requestId === requestId);
}
