import { eq } from "drizzle-orm";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { protocolErrorDisplayMessage, protocolErrorMessage } from "@/core/rpc/protocolErrors";
import { currentSession } from "@/core/sessionGuard";
import { applyClientSettings, useClientSettings, type ClientSettingsUpdate } from "@/core/settings/clientSettings";
import { isRecord, textOf, type JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { observedQueriesSettled } from "@/data/database/observe";
import { messages } from "@/data/database/schema";
import { useChatDraftStore, type PendingDraft } from "@/data/drafts/chatDrafts";
import { isDraftOf } from "@/data/drafts/draftKeys";
import { applyLocalModelCatalog } from "@/data/projections/modelCatalog";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import {
  applyCompanionRealtimeChanges,
  ensureCompanionRevision,
  syncCompanionIfServerAhead,
  type ArrivalNotice,
} from "@/data/sync/pullSync";
import { systemClock } from "@/platform/clock";
import { createNotificationReceiver } from "./notificationReceiver";
import { usePhoneOutputState } from "./phoneOutputState";
import { usePhoneTypingState } from "./phoneTypingState";
import { useCompanionRealtimeStore, type AssistantStream, type RealtimeError } from "./realtimeStore";
import { outcomeOfSend, type SendOutcome } from "./sendOutcome";
import { createStreamBuffer } from "./streamBuffer";
import { openSessionStream, type RealtimeContent } from "./transport";

export interface OpenChat {
  type: "open_chat";
  action_id: string;
  request_id: string;
  being_id: string;
  chat_id: string;
  required_revision: number | string;
  created_at: number;
}

/** What the signed-in shell does with the server's messages; each is optional. */
export interface RealtimeBridgeHandlers {
  onUnauthenticated?(): void;
  onSessionReplaced?(): void;
  /** The chat is in the local database by then. */
  onOpenChat?(chat: OpenChat): void;
  onPhoneModeState?(content: RealtimeContent): void;
  onPhoneModeTyping?(content: RealtimeContent): void;
  onPhoneMessages?(arrivals: ArrivalNotice[], accessToken: string, receivedAt: number): void;
  onSyncReady?(): void;
  onResourceChanged?(resource: string): void;
  onLoomProgress?(beingId: string, requestId: string, stage: string): void;
  onSkinProgress?(content: RealtimeContent): void;
  onRequestFailed?(error: RealtimeError): void;
  /** The server may want this device's diagnostic logs. */
  onDiagnosticTask?(newRound: boolean): void;
}

const realtime = useCompanionRealtimeStore.getState;
const drafts = useChatDraftStore.getState;

export interface RealtimeBridge {
  /** Goes on with the session's next token. False when that token is another session's, which needs its own bridge. */
  renew(accessToken: string): boolean;
  stop(): void;
}

/**
 * Turns every message of the server into its effects, for one signed-in session, until it is stopped. The handlers are
 * asked for at the moment of use.
 */
export function startRealtimeBridge(
  { userId, accessToken: firstToken }: { userId: string; accessToken: string },
  handlers: () => RealtimeBridgeHandlers,
): RealtimeBridge {
  const session = currentSession();
  let accessToken = firstToken;
  /** The token with which the current socket said hello. */
  let greetedWith = "";
  /** The server refused the newest token; the next one opens the connection again. */
  let isRefused = false;
  let stopped = false;
  /** What was begun here and ends after the session has no more say: the next bridge asks the server anew. */
  const isLive = () => !stopped && session.holds();
  let answersRequestStatus = false;
  /** Raised with every change of the connection: what an earlier one had begun must not act on the next. */
  let connection = 0;
  /** The connection on which the models were asked for again. */
  let catalogAskedOn: number | undefined;

  const stream = createStreamBuffer((content) => realtime().setChatStream(content.chat_id, content));
  const receiveNotifications = createNotificationReceiver((notificationIds) =>
    getCompanionClient({ accessToken }).acknowledgeNotifications({ notificationIds }),
  );

  let transport = connect();

  function connect() {
    return openSessionStream(() => ({ type: "hello", access_token: accessToken }), {
      onStateChange(state, lastError) {
        if (state === "connected") {
          greetedWith = accessToken;
        } else {
          connection++;
          answersRequestStatus = false;
        }
        realtime().setConnectionState(state);
        realtime().setLastError(lastError);
      },
      // The next session begins with empty stores, before this one's socket is closed.
      onProtocolMessage: ({ content }) => session.holds() && receive(content),
      onUnauthenticated() {
        isRefused = greetedWith === accessToken;
        if (isRefused) handlers().onUnauthenticated?.();
        else transport = connect();
      },
      onSessionReplaced: () => handlers().onSessionReplaced?.(),
    });
  }

  realtime().setSendEvent((content) => {
    if (content.type === "chat_request_status" && !answersRequestStatus) return false;
    const sent = transport.sendEvent(content);
    if (sent && content.type === "user_message") drafts().preparingRequestIds.delete(textOf(content.id));
    return sent;
  });

  function receive(content: RealtimeContent): void {
    switch (content.type) {
      case "sync_ready":
        return receiveSyncReady(content);
      case "chat_request_status":
        return void receiveRequestStatus(content);
      case "setting":
        return void receiveSettings(content);
      case "sync_changes":
        return void receiveChanges(content);
      case "assistant_stream":
        return void receiveStream(content as unknown as AssistantStream);
      case "ui":
        return receiveUI(content);
      case "open_chat":
        return void receiveOpenChat(content as unknown as OpenChat);
      case "error":
        return receiveError({ ...content, type: "error", code: textOf(content.code) });
      case "warning":
        return receiveWarning(textOf(content.code), textOf(content.request_id));
      case "notification":
        return receiveNotifications([content.notification]);
      case "resource_changed":
        if (content.resource === "diagnostic_logs") return handlers().onDiagnosticTask?.(false);
        return handlers().onResourceChanged?.(textOf(content.resource));
      case "phone_mode_state":
        return handlers().onPhoneModeState?.(content);
      case "phone_mode_typing":
        return handlers().onPhoneModeTyping?.(content);
      case "loom_progress": {
        const { being_id, request_id, stage } = content;
        return handlers().onLoomProgress?.(textOf(being_id), textOf(request_id), textOf(stage));
      }
      case "skin_progress":
        return handlers().onSkinProgress?.(content);
    }
  }

  function receiveSyncReady(content: RealtimeContent): void {
    connection++;
    handlers().onDiagnosticTask?.(true);
    answersRequestStatus = content.chat_request_status_supported === true;
    if (answersRequestStatus) void askAboutOpenSends();
    if (isRecord(content.setting)) void receiveSettings(content.setting);
    receiveNotifications(content.pending_notifications);
    stream.cancel();
    realtime().resetLiveState();
    usePhoneOutputState.getState().reset();
    usePhoneTypingState.getState().reset();
    const latestRevision = content.latest_revision;
    companionSyncDiagnostics.info("sync_ready received", { latestRevision });
    syncCompanionIfServerAhead(accessToken, revisionOf(latestRevision)).catch((failure) =>
      syncFailed("sync_ready", failure, { latestRevision }, "errors.local.syncSessionFailed"),
    );
    handlers().onSyncReady?.();
  }

  /** The connection that carried them is gone, and with it the answer: each one is asked about. */
  async function askAboutOpenSends(): Promise<void> {
    const asked = connection;
    await drafts().hydrate();
    if (asked !== connection || !isLive()) return;
    for (const [key, { requestId }] of Object.entries(drafts().pending)) {
      // To this user's session the server would deny that it has another user's message.
      if (isDraftOf(userId, key) && !drafts().preparingRequestIds.has(requestId)) askAboutSend(requestId);
    }
  }

  function askAboutSend(requestId: string): boolean {
    return realtime().sendEvent?.({ type: "chat_request_status", id: requestId }) ?? false;
  }

  async function receiveRequestStatus(content: RealtimeContent): Promise<void> {
    const { status } = content;
    const requestId = textOf(content.request_id);
    const open = openSends(requestId)[0];
    if (!open || (status !== "active" && status !== "ended")) return;
    const [key, draft] = open;
    const asked = connection;
    let stored;
    try {
      await reach(content.required_revision);
      [stored] = await companionDatabase.db
        .select({ chatId: messages.chatId })
        .from(messages)
        .where(eq(messages.clientMessageId, requestId));
    } catch (failure) {
      // The send stays open and is asked about again after the next connection.
      if (asked === connection) syncFailed("chat_request_status", failure, {}, "errors.local.syncSessionFailed");
      return;
    }
    if (asked !== connection || !isLive() || drafts().pending[key]?.requestId !== requestId) return;
    const outcome = outcomeOfSend({ kind: "status", active: status === "active", stored: Boolean(stored) });
    if (!outcome.isSettled) return;

    stream.flush();
    if (outcome.returnsText) drafts().restoreDraft(key, draft.text);
    realtime().clearPendingUserMessage(draft.chatId, requestId);
    if (status === "ended") endRequest(draft.chatId, requestId);
    if (!draft.chatId) settleNewChat(key, draft, stored?.chatId ?? undefined, content);
    drafts().clearPending(key, requestId);
  }

  function settleNewChat(key: string, draft: PendingDraft, chatId: string | undefined, answer: RealtimeContent): void {
    const { requestId, beingId, text } = draft;
    if (chatId) {
      handlers().onOpenChat?.({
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
      const code = "chat_request_not_received";
      tellOfFirstMessage(protocolErrorMessage(code));
      handlers().onRequestFailed?.({
        type: "error",
        code,
        request_target: "chat",
        request_id: requestId,
        being_id: beingId,
        message: "",
        message_persisted: false,
      });
    }
    if (realtime().pendingNewChatMessage?.client_message_id === requestId) realtime().setPendingNewChatMessage(null);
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

  async function receiveSettings(content: JsonRecord): Promise<void> {
    const setting = content as unknown as ClientSettingsUpdate;
    const result = applyClientSettings(setting);
    if (result === "resync") transport.requestSettingsSnapshot();
    const items = setting.items ?? {};
    const bringsModels = setting.mode === "snapshot" || "model_catalog" in items || "modelCatalog" in items;
    if (result !== "applied" || !bringsModels) return;
    const { modelCatalog } = useClientSettings.getState().values;
    try {
      await applyLocalModelCatalog(modelCatalog?.models ?? []);
    } catch {
      // Where the device can't store it, as on a full disk, the next snapshot fails the same way.
      if (catalogAskedOn !== connection) transport.requestSettingsSnapshot();
      catalogAskedOn = connection;
    }
  }

  async function receiveChanges(content: RealtimeContent): Promise<void> {
    const receivedAt = systemClock.now();
    const revisions = { fromRevision: content.from_revision, revision: content.revision };
    companionSyncDiagnostics.info("sync_changes received", revisions);
    try {
      const arrivals = await applyCompanionRealtimeChanges(accessToken, content);
      if (!isLive()) return;
      handlers().onPhoneMessages?.(arrivals, accessToken, receivedAt);
      await observedQueriesSettled();
      if (isLive()) clearStoredCancelledReplies(revisionOf(content.revision));
    } catch (failure) {
      syncFailed("sync_changes", failure, revisions, "errors.local.syncSessionFailed");
    }
  }

  /** A stopped reply stays on screen until its row is stored. */
  function clearStoredCancelledReplies(revision: bigint): void {
    for (const [chatId, reply] of Object.entries(realtime().streamByChatId)) {
      const required = revisionOf(reply.required_revision);
      if (!reply.done || !reply.user_canceled || required <= 0n || required > revision) continue;
      finishReply(reply);
      realtime().setChatError(chatId, "");
    }
  }

  async function receiveStream(content: AssistantStream): Promise<void> {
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
      await reach(reply.required_revision);
      if (!isLive()) return;
      if (isPartialReply) realtime().setChatError(chatId, "");
      finishReply(reply);
    } catch (failure) {
      if (!isLive()) return;
      const details = { chatId, requiredRevision: reply.required_revision };
      companionSyncDiagnostics.error("assistant_stream finalize", failure, details);
      const text = t("errors.local.syncReplyFailed");
      if (realtime().streamByChatId[chatId]?.request_id === requestId) realtime().setChatError(chatId, text);
      if (isPartialReply) return;
      realtime().setLastError(text);
      handlers().onRequestFailed?.(syncError(reply));
      finishReply(reply);
    }
  }

  function finishReply({ chat_id: chatId, request_id: requestId }: AssistantStream): void {
    if (realtime().streamByChatId[chatId]?.request_id !== requestId) return;
    realtime().setChatUI(chatId, { typing: false });
    realtime().clearChatStream(chatId, requestId);
  }

  function receiveUI(content: RealtimeContent): void {
    if (!isRecord(content.ui)) return;
    const { typing, typing_text } = content.ui;
    realtime().setChatUI(textOf(content.chat_id).trim(), { typing: typing === true, typing_text: textOf(typing_text) });
  }

  async function receiveOpenChat(chat: OpenChat): Promise<void> {
    try {
      await reach(chat.required_revision);
      if (isLive()) handlers().onOpenChat?.(chat);
    } catch (failure) {
      const details = { actionId: chat.action_id, requiredRevision: chat.required_revision };
      if (!syncFailed("open_chat", failure, details, "errors.local.openChatFailed")) return;
      tellOfFirstMessage(t("errors.local.openChatFailed"));
      handlers().onRequestFailed?.(syncError(chat));
    }
  }

  function receiveError(error: RealtimeError): void {
    const requestId = error.request_id?.trim() ?? "";
    const chatId = error.chat_id?.trim() ?? "";
    const isChatRequest = error.request_target === "chat";
    const sends = isChatRequest && requestId ? openSends(requestId) : [];
    let kept = error.message_persisted;
    // An error that doesn't say whether the message was stored: the server can be asked, or else it counts as lost.
    if (typeof kept !== "boolean") kept = sends.length > 0 && askAboutSend(requestId) ? undefined : false;
    const outcome = outcomeOfSend({ kind: "error", kept, code: error.code });

    for (const [key, draft] of outcome.isSettled ? sends : []) {
      // Both changes reach the storage in one write: a kill finds the text in one place or the other.
      if (outcome.returnsText) drafts().restoreDraft(key, draft.text);
      drafts().clearPending(key, requestId);
    }
    const message = protocolErrorDisplayMessage(error);
    if (!chatId || !isChatRequest) {
      realtime().setLastError(message);
      if (isChatRequest) tellOfFirstMessage(message);
    } else {
      if (!requestId || concernsCurrentRequest(chatId, requestId)) {
        const failureStage = error.failure_stage?.trim() ?? "";
        const retryable = error.retryable === true;
        realtime().setChatError(chatId, "");
        realtime().setReplyFailure(chatId, { ...error, requestId, message, retryable, failureStage });
        realtime().setChatUI(chatId, { typing: false });
      }
      stream.cancel(chatId, requestId);
      const shownRequest = requestId || realtime().streamByChatId[chatId]?.request_id;
      if (shownRequest) realtime().clearChatStream(chatId, shownRequest);
      realtime().clearChatReplyStopping(chatId, requestId);
      settleShownCopy(chatId, requestId, outcome, sends.length > 0);
    }
    handlers().onRequestFailed?.(error);
  }

  function concernsCurrentRequest(chatId: string, requestId: string): boolean {
    const { streamByChatId, pendingUserMessageByChatId } = realtime();
    const current = [
      streamByChatId[chatId]?.request_id,
      stream.requestOf(chatId),
      pendingUserMessageByChatId[chatId]?.client_message_id,
    ].filter(Boolean);
    // A reply that is being made anew has no request known here before its first piece: its failure must end the typing.
    return current.length === 0 || current.includes(requestId);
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

  function receiveWarning(code: string, requestId: string): void {
    if (code !== "reply_truncated") return;
    const before = realtime().warning;
    realtime().receiveWarning({ code, request_id: requestId });
    // A repeated one changes nothing.
    if (realtime().warning === before) return;
    showFeedback({ kind: "warning", text: protocolErrorMessage(code), onDismiss: realtime().dismissWarning });
  }

  /** Settles once the device has the revision and the screen its rows. */
  async function reach(revision: unknown): Promise<void> {
    await ensureCompanionRevision(accessToken, revisionOf(revision));
    await observedQueriesSettled();
  }

  /** Logs and shows a failed sync, unless its session is over; tells whether it did. */
  function syncFailed(event: string, failure: unknown, details: JsonRecord, textKey: string): boolean {
    if (!isLive()) return false;
    companionSyncDiagnostics.error(event, failure, details);
    realtime().setLastError(t(textKey));
    return true;
  }

  return {
    renew(nextToken) {
      if (!session.holds()) return false;
      accessToken = nextToken;
      if (isRefused) transport = connect();
      isRefused = false;
      return true;
    },
    stop() {
      stopped = true;
      transport.close();
      stream.cancel();
      realtime().resetRealtime();
    },
  };
}

function openSends(requestId: string): [key: string, draft: PendingDraft][] {
  return Object.entries(drafts().pending).filter(([, draft]) => draft.requestId === requestId);
}

/** No chat is open yet that could show what became of the message that was to open it. */
function tellOfFirstMessage(text: string): void {
  showFeedback({ kind: "error", text });
}

/** The message is on the server; only this device couldn't catch up with it. */
function syncError(request: { request_id: string; being_id: string; chat_id: string }): RealtimeError {
  const { request_id, being_id, chat_id } = request;
  const code = "APP-SYNC-001";
  return {
    type: "error",
    code,
    message: "",
    request_target: "chat",
    request_id,
    being_id,
    chat_id,
    message_persisted: true,
  };
}

function revisionOf(value: unknown): bigint {
  try {
    return BigInt(value as string);
  } catch {
    return 0n;
  }
}
