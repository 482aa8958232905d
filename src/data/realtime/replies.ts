import { t } from "@/core/i18n";
import { textOf } from "@/core/shared/json";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import { reach, revisionOf, syncError, type RealtimeLink } from "./link";
import { useCompanionRealtimeStore, type AssistantStream } from "./realtimeStore";
import { createStreamBuffer } from "./streamBuffer";

const realtime = useCompanionRealtimeStore.getState;

export type Replies = ReturnType<typeof createReplies>;

/** The replies that are being written, from their first piece until their stored row has taken their place. */
export function createReplies(link: RealtimeLink) {
  const stream = createStreamBuffer((content) => realtime().setChatStream(content.chat_id, content));

  async function receive(content: AssistantStream): Promise<void> {
    const reply = {
      ...content,
      chat_id: textOf(content.chat_id).trim(),
      request_id: textOf(content.request_id),
      text: textOf(content.text),
    };
    const { chat_id: chatId, request_id: requestId } = reply;
    if (reply.user_canceled && !reply.done) realtime().beginChatReplyStopping(chatId, requestId);
    stream.add(reply);
    if (!reply.done) return;
    const isPartialReply = Boolean(reply.user_canceled && reply.text.trim());
    realtime().clearChatReplyStopping(chatId, requestId);
    try {
      await reach(link, reply.required_revision);
      if (!link.isLive()) return;
      if (isPartialReply) realtime().setChatError(chatId, "");
      finishReply(reply);
    } catch (failure) {
      if (!link.isLive()) return;
      link.catchUpLater();
      const details = { chatId, requiredRevision: reply.required_revision };
      companionSyncDiagnostics.error("assistant_stream finalize", failure, details);
      const text = t("errors.local.syncReplyFailed");
      if (realtime().streamByChatId[chatId]?.request_id === requestId) realtime().setChatError(chatId, text);
      if (isPartialReply) return;
      realtime().setLastError(text);
      link.handlers().onRequestFailed?.(syncError(reply));
      finishReply(reply);
    }
  }

  function finishReply({ chat_id: chatId, request_id: requestId }: AssistantStream): void {
    if (realtime().streamByChatId[chatId]?.request_id !== requestId) return;
    realtime().setChatUI(chatId, { typing: false });
    realtime().clearChatStream(chatId, requestId);
  }

  /** A stopped reply stays on screen until its row is stored. */
  function clearStoredCancelled(revision: bigint): void {
    for (const [chatId, reply] of Object.entries(realtime().streamByChatId)) {
      const required = revisionOf(reply.required_revision);
      if (!reply.done || !reply.user_canceled || required <= 0n || required > revision) continue;
      finishReply(reply);
      realtime().setChatError(chatId, "");
    }
  }

  function concernsCurrentRequest(chatId: string, requestId: string): boolean {
    const { streamByChatId, pendingUserMessageByChatId } = realtime();
    const current = [
      streamByChatId[chatId]?.request_id,
      stream.requestOf(chatId),
      pendingUserMessageByChatId[chatId]?.client_message_id,
    ].filter(Boolean);
    // While a reply is being regenerated, no request is known here before its first piece. If it fails, typing must end
    // all the same.
    return current.length === 0 || current.includes(requestId);
  }

  /** Clears what the chat still shows of a request, unless a later request shows there by now. */
  function endRequest(chatId: string, requestId: string): void {
    const { streamByChatId, pendingUserMessageByChatId, stoppingRequestIdByChatId } = realtime();
    const shown = [
      streamByChatId[chatId]?.request_id,
      pendingUserMessageByChatId[chatId]?.client_message_id,
      stoppingRequestIdByChatId[chatId],
    ];
    if (!chatId || shown.some((id) => id && id !== requestId)) return;
    stream.cancel(chatId, requestId);
    realtime().clearChatStream(chatId, requestId);
    realtime().clearChatReplyStopping(chatId, requestId);
    realtime().setChatUI(chatId, { typing: false });
    realtime().setChatError(chatId, "");
  }

  /** The request has failed: nothing of its reply stays on the screen. */
  function drop(chatId: string, requestId: string): void {
    stream.cancel(chatId, requestId);
    const shownRequest = requestId || realtime().streamByChatId[chatId]?.request_id;
    if (shownRequest) realtime().clearChatStream(chatId, shownRequest);
    realtime().clearChatReplyStopping(chatId, requestId);
  }

  return {
    receive,
    clearStoredCancelled,
    concernsCurrentRequest,
    endRequest,
    drop,
    flush: stream.flush,
    cancel: stream.cancel,
  };
}
