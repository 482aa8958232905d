import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { protocolErrorMessage } from "@/core/rpc/protocolErrors";
import { currentSession } from "@/core/sessionGuard";
import { isRecord, textOf } from "@/core/shared/json";
import { observedQueriesSettled } from "@/data/database/observe";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import { applyCompanionRealtimeChanges, syncCompanionIfServerAhead } from "@/data/sync/pullSync";
import { systemClock } from "@/platform/clock";
import {
  reach,
  revisionOf,
  syncError,
  syncFailed,
  tellOfMessage,
  type OpenChat,
  type RealtimeBridgeHandlers,
  type RealtimeLink,
} from "./link";
import { createNotificationReceiver } from "./notificationReceiver";
import { createOpenSends } from "./openSends";
import { usePhoneOutputState } from "./phoneOutputState";
import { usePhoneTypingState } from "./phoneTypingState";
import { useCompanionRealtimeStore, type AssistantStream } from "./realtimeStore";
import { createReplies } from "./replies";
import { createRetry } from "./retry";
import { createSettingsReceiver } from "./settingsReceiver";
import { openSessionStream, type RealtimeContent } from "./transport";

export type { RealtimeBridgeHandlers } from "./link";

const realtime = useCompanionRealtimeStore.getState;
const drafts = useChatDraftStore.getState;

export interface RealtimeBridge {
  /** Goes on with the session's next token. False when that token is another session's, which needs its own bridge. */
  renew(accessToken: string): boolean;
  stop(): void;
}

/** Turns every message of the server into its effects, for one signed-in session, until it is stopped. */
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
  let answersRequestStatus = false;
  let connection = 0;
  /** The newest revision that the server has told of. */
  let serverRevision = 0n;

  const isLive = () => !stopped && session.holds();
  const catchUp = createRetry(async () => {
    if (!isLive()) return;
    await syncCompanionIfServerAhead(accessToken, serverRevision);
    if (answersRequestStatus) await sends.askAboutAll();
    catchUp.reset();
  });
  const link: RealtimeLink = {
    userId,
    accessToken: () => accessToken,
    handlers,
    isLive,
    connection: () => connection,
    catchUpLater: catchUp.later,
  };
  const replies = createReplies(link);
  const sends = createOpenSends(link, replies);
  const settings = createSettingsReceiver(() => transport.requestSettingsSnapshot());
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
          catchUp.reset();
          settings.reset();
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
    if (sent && content.type === "user_message") {
      drafts().preparingRequestIds.delete(textOf(content.id));
      // Should the server lose it, no reconnect would ask what became of it.
      catchUp.later();
    }
    return sent;
  });

  function receive(content: RealtimeContent): void {
    switch (content.type) {
      case "sync_ready":
        return receiveSyncReady(content);
      case "chat_request_status":
        return void sends.receiveStatus(content);
      case "setting":
        return void settings.receive(content);
      case "sync_changes":
        return void receiveChanges(content);
      case "assistant_stream":
        return void replies.receive(content as unknown as AssistantStream);
      case "ui":
        return receiveUI(content);
      case "open_chat":
        return void receiveOpenChat(content as unknown as OpenChat);
      case "error":
        return sends.receiveError({ ...content, type: "error", code: textOf(content.code) });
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
    if (answersRequestStatus) void sends.askAboutAll();
    if (isRecord(content.setting)) void settings.receive(content.setting);
    receiveNotifications(content.pending_notifications);
    replies.cancel();
    realtime().resetLiveState();
    usePhoneOutputState.getState().reset();
    usePhoneTypingState.getState().reset();
    const latestRevision = content.latest_revision;
    companionSyncDiagnostics.info("sync_ready received", { latestRevision });
    serverRevision = revisionOf(latestRevision);
    syncCompanionIfServerAhead(accessToken, serverRevision).catch((failure) =>
      syncFailed(link, "sync_ready", failure, { latestRevision }),
    );
    handlers().onSyncReady?.();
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
      if (isLive()) replies.clearStoredCancelled(revisionOf(content.revision));
    } catch (failure) {
      syncFailed(link, "sync_changes", failure, revisions);
    }
  }

  function receiveUI(content: RealtimeContent): void {
    if (!isRecord(content.ui)) return;
    const { typing, typing_text } = content.ui;
    realtime().setChatUI(textOf(content.chat_id).trim(), { typing: typing === true, typing_text: textOf(typing_text) });
  }

  async function receiveOpenChat(chat: OpenChat): Promise<void> {
    try {
      await reach(link, chat.required_revision);
      if (isLive()) handlers().onOpenChat?.(chat);
    } catch (failure) {
      const details = { actionId: chat.action_id, requiredRevision: chat.required_revision };
      if (!syncFailed(link, "open_chat", failure, details, "errors.local.openChatFailed")) return;
      tellOfMessage(t("errors.local.openChatFailed"));
      handlers().onRequestFailed?.(syncError(chat));
    }
  }

  function receiveWarning(code: string, requestId: string): void {
    if (code !== "reply_truncated") return;
    const before = realtime().warning;
    realtime().receiveWarning({ code, request_id: requestId });
    // A repeated one changes nothing.
    if (realtime().warning === before) return;
    showFeedback({ kind: "warning", text: protocolErrorMessage(code), onDismiss: realtime().dismissWarning });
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
      catchUp.reset();
      settings.reset();
      transport.close();
      replies.cancel();
      realtime().resetRealtime();
    },
  };
}
