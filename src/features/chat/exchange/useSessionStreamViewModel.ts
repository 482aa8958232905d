import { useCallback, useEffect, useLayoutEffect, useMemo, useRef } from "react";
import { useShallow } from "zustand/react/shallow";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { useLocalMessages } from "@/data/projections/messages";
import { buildPendingUserMessage, useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { createChatActions } from "./chatActions";
import { replaceReply, useChatLocks } from "./chatLocks";
import {
  chatStatus,
  findFailedMessage,
  isReplacementOver,
  mergeMessages,
  outlineOf,
  storedFailure,
  type ChatSources,
} from "./chatView";
import { useSeenMark } from "./seenMark";
import { usePendingTextRecovery } from "./usePendingTextRecovery";
import { useSteadyReply } from "./useSteadyReply";
import { useTypingState } from "./useTypingState";

interface ChatOptions {
  enabled?: boolean;
  draftKey?: string;
  /** A message that must be in the list when it first shows. */
  restoreAnchorMessageId?: string;
  /** Request id of the chat's newest message, according to the list of chats. */
  newestRequestId?: string;
}

/** Names the reply that streams in, so that its row can become the stored one in place. */
interface StreamIdentity {
  requestId: string;
  assistantMessageId: string;
}

export type SessionStreamViewModel = ReturnType<typeof useSessionStreamViewModel>;

const realtime = useCompanionRealtimeStore.getState;

/** One open chat: its messages, what the being is doing, and the user's actions. */
export function useSessionStreamViewModel(
  token: string | null,
  being: string | null,
  chat: string | null,
  { enabled = true, draftKey = "", restoreAnchorMessageId = "", newestRequestId = "" }: ChatOptions,
) {
  const [accessToken, beingId, chatId] = [token?.trim() ?? "", being?.trim() ?? "", chat?.trim() ?? ""];
  const window = useLocalMessages(chatId, restoreAnchorMessageId);
  const live = useCompanionRealtimeStore(
    useShallow((state) => ({
      connectionState: state.connectionState,
      chatError: state.errorByChatId[chatId] ?? "",
      storeFailure: state.replyFailureByChatId[chatId],
      ui: state.uiByChatId[chatId],
      stoppingRequestId: state.stoppingRequestIdByChatId[chatId] ?? "",
      pendingMessage: state.pendingUserMessageByChatId[chatId],
      failedDraft: state.failedDraftByChatId[chatId] ?? "",
    })),
  );
  const streamOutline = useCompanionRealtimeStore(useShallow((state) => outlineOf(state.streamByChatId[chatId])));
  const messageMutationInFlight = useChatLocks((state) => state.mutating.has(chatId));

  const dropPendingMessage = useCallback(
    (requestId: string) => realtime().clearPendingUserMessage(chatId, requestId),
    [chatId],
  );
  const pendingDraft = usePendingTextRecovery(draftKey, dropPendingMessage);

  const scope = `${enabled} ${beingId} ${chatId}`;
  const replacement = useChatLocks(({ replacements }) => replacements[chatId] ?? null);
  useEffect(
    () => () => {
      // A change that is still running continues without the screen, so its replacement must stay.
      if (!useChatLocks.getState().mutating.has(chatId)) replaceReply(chatId, null);
    },
    [chatId],
  );

  const stream = useSteadyReply(
    streamOutline,
    (reply) =>
      reply.chat_id !== chatId ||
      live.storeFailure !== undefined ||
      window.messages.some(({ id }) => id === reply.assistant_message_id),
  );
  const sources: ChatSources = { ...live, stream, stored: window.messages, pendingDraft, replacement };
  const status = chatStatus(sources);
  const pendingShown = status.showPending ? live.pendingMessage : undefined;
  const messages = useMemo(
    () => mergeMessages(window.messages, pendingShown, status.storedCopy, replacement),
    [window.messages, pendingShown, status.storedCopy, replacement],
  );
  const newestUserMessage = useMemo(() => window.messages.findLast(({ role }) => role === "user"), [window.messages]);
  // Memoized, so that the failure stays the same object: the screen remembers which failure the user has dismissed.
  const newestFailure = useMemo(() => storedFailure(newestUserMessage), [newestUserMessage]);
  const replyFailure = live.storeFailure ?? (status.requestInFlight ? undefined : newestFailure);

  const isTypingVisible = useTypingState({
    scope,
    enabled,
    isOn: Boolean(live.ui?.typing || stream),
    atOnce: replacement !== null,
  });

  const latest = useRef({ stored: window.messages, currentRequestId: "", replyFailure });
  useLayoutEffect(() => {
    latest.current = { stored: window.messages, currentRequestId: status.currentRequestId, replyFailure };
  });
  const actions = useMemo(
    () =>
      createChatActions(
        { beingId, chatId, draftKey, enabled },
        {
          storedMessages: () => latest.current.stored,
          currentRequestId: () => latest.current.currentRequestId,
          isFailureRetryable: () => latest.current.replyFailure?.retryable ?? false,
          replaceReply: (next) => replaceReply(chatId, next),
        },
      ),
    [beingId, chatId, draftKey, enabled],
  );

  const isOver = isReplacementOver(sources);
  useEffect(() => {
    if (isOver) replaceReply(chatId, null);
  }, [isOver, chatId]);

  useEffect(() => {
    if (status.isPendingSettled && live.pendingMessage) dropPendingMessage(live.pendingMessage.client_message_id);
  }, [status.isPendingSettled, live.pendingMessage, dropPendingMessage]);

  useOpenSendShown(chatId, draftKey, sources);
  useSeenMark(enabled ? chatId : "", accessToken, window.messages);

  const clearing = useMemo(
    () => ({
      clearReplyFailure: () => realtime().setReplyFailure(chatId, null),
      clearChatError: () => realtime().setChatError(chatId, ""),
      consumeFailedDraft: () => realtime().setFailedDraft(chatId, null),
    }),
    [chatId],
  );

  // The message that opened this chat was just visible on the being's home. Showing it at once avoids an empty list
  // while the stored messages load.
  const opensWithMessage = newestRequestId !== "" && live.pendingMessage?.client_message_id === newestRequestId;
  const { chatError, failedDraft } = live;
  const requestId = stream?.request_id ?? "";
  const assistantMessageId = stream?.assistant_message_id ?? "";
  const streamIdentity: StreamIdentity = useMemo(
    () => ({ requestId, assistantMessageId }),
    [requestId, assistantMessageId],
  );
  return {
    ...window,
    messagesReady: window.messagesReady || opensWithMessage,
    ...actions,
    ...clearing,
    messages,
    typing: status.showTyping && isTypingVisible,
    streamIdentity,
    requestInFlight: status.requestInFlight,
    showStopReply: status.showStopReply,
    canStopReply: status.canStopReply,
    stopPending: live.stoppingRequestId !== "",
    messageMutationInFlight,
    connectionState: enabled ? live.connectionState : ("idle" as const),
    chatError,
    // If the failure already shows beside its message, it isn't shown a second time.
    lastError: findFailedMessage(replyFailure, messages) ? "" : chatError,
    replyFailure,
    failedDraft,
    replyReplacementInFlight: replacement !== null,
  };
}

/**
 * After a restart or a time without the server, the message being sent is missing on screen. Shows it again until its
 * stored copy or its failure arrives.
 */
function useOpenSendShown(
  chatId: string,
  draftKey: string,
  { pendingDraft, pendingMessage, storeFailure, stored }: ChatSources,
): void {
  const requestId = pendingDraft?.chatId === chatId && !pendingMessage ? pendingDraft.requestId : "";
  const isAccountedFor =
    requestId === storeFailure?.requestId ||
    (requestId !== "" && stored.some(({ client_message_id }) => client_message_id === requestId));
  useEffect(() => {
    const draft = useChatDraftStore.getState().pending[draftKey];
    if (!requestId || isAccountedFor || draft?.requestId !== requestId) return;
    const message = buildPendingUserMessage(requestId, draft.beingId, chatId, draft.text, []);
    realtime().setPendingUserMessage(chatId, message);
  }, [requestId, isAccountedFor, chatId, draftKey]);
}

interface PrivateChatOptions {
  accessToken: string | null;
  beingId: string | null;
  chatId: string | null;
  active: boolean;
  draftKey: string;
  restoreAnchorMessageId?: string;
  newestRequestId?: string;
}

export function usePrivateChatController({ accessToken, beingId, chatId, active, ...options }: PrivateChatOptions) {
  const chat = useSessionStreamViewModel(accessToken, beingId, chatId, { enabled: Boolean(beingId), ...options });
  const isFree = active && !chat.requestInFlight && !chat.messageMutationInFlight;
  return { ...chat, canSend: isFree, canModifyMessages: isFree };
}
