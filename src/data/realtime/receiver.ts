import { showFeedback } from "@/core/feedback/feedback";
import { tellOfMessage } from "@/core/feedback/messageWord";
import { t } from "@/core/i18n";
import { protocolErrorMessage } from "@/core/rpc/protocolErrors";
import { isRecord, textOf } from "@/core/shared/json";
import { observedQueriesSettled } from "@/data/database/observe";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import { applyCompanionRealtimeChanges } from "@/data/sync/pullSync";
import { systemClock } from "@/platform/clock";
import { reach, revisionOf, syncError, syncFailed, type OpenChat, type RealtimeLink } from "./link";
import type { createOpenSends } from "./openSends";
import { useCompanionRealtimeStore, type AssistantStream } from "./realtimeStore";
import type { createReplies } from "./replies";
import type { RealtimeContent } from "./transport";

type Replies = ReturnType<typeof createReplies>;

interface Receivers {
  replies: Replies;
  sends: ReturnType<typeof createOpenSends>;
  receiveNotifications(notifications: unknown): void;
  receiveSetting(content: RealtimeContent): void;
  /** Called when the connection is ready. */
  receiveSyncReady(content: RealtimeContent): void;
}

const realtime = useCompanionRealtimeStore.getState;

/** Passes each message of the server to the part that handles it. */
export function createReceiver(link: RealtimeLink, receivers: Receivers): (content: RealtimeContent) => void {
  const { replies, sends, receiveNotifications, receiveSetting, receiveSyncReady } = receivers;
  return (content) => {
    switch (content.type) {
      case "sync_ready":
        return receiveSyncReady(content);
      case "chat_request_status":
        return void sends.receiveStatus(content);
      case "setting":
        return receiveSetting(content);
      case "sync_changes":
        return void receiveChanges(link, replies, content);
      case "assistant_stream":
        return void replies.receive(content as unknown as AssistantStream);
      case "ui":
        return receiveUI(content);
      case "open_chat":
        return void receiveOpenChat(link, content as unknown as OpenChat);
      case "error":
        return sends.receiveError({ ...content, type: "error", code: textOf(content.code) });
      case "warning":
        return receiveWarning(textOf(content.code), textOf(content.request_id));
      case "notification":
        return receiveNotifications([content.notification]);
      case "resource_changed":
        if (content.resource === "diagnostic_logs") return link.handlers().onDiagnosticTask?.(false);
        return link.handlers().onResourceChanged?.(textOf(content.resource));
      case "phone_mode_state":
        return link.handlers().onPhoneModeState?.(content);
      case "phone_mode_typing":
        return link.handlers().onPhoneModeTyping?.(content);
      case "loom_progress": {
        const { being_id, request_id, stage } = content;
        return link.handlers().onLoomProgress?.(textOf(being_id), textOf(request_id), textOf(stage));
      }
      case "skin_progress":
        return link.handlers().onSkinProgress?.(content);
    }
  };
}

async function receiveChanges(link: RealtimeLink, replies: Replies, content: RealtimeContent): Promise<void> {
  const receivedAt = systemClock.now();
  const revisions = { fromRevision: content.from_revision, revision: content.revision };
  companionSyncDiagnostics.info("sync_changes received", revisions);
  try {
    const arrivals = await applyCompanionRealtimeChanges(link.accessToken(), content);
    if (!link.isLive()) return;
    link.handlers().onPhoneMessages?.(arrivals, link.accessToken(), receivedAt);
    await observedQueriesSettled();
    if (link.isLive()) replies.clearStoredCancelled(revisionOf(content.revision));
  } catch (failure) {
    syncFailed(link, "sync_changes", failure, revisions);
  }
}

function receiveUI(content: RealtimeContent): void {
  if (!isRecord(content.ui)) return;
  const { typing, typing_text } = content.ui;
  realtime().setChatUI(textOf(content.chat_id).trim(), { typing: typing === true, typing_text: textOf(typing_text) });
}

async function receiveOpenChat(link: RealtimeLink, chat: OpenChat): Promise<void> {
  try {
    await reach(link, chat.required_revision);
    if (link.isLive()) link.handlers().onOpenChat?.(chat);
  } catch (failure) {
    const details = { actionId: chat.action_id, requiredRevision: chat.required_revision };
    if (!syncFailed(link, "open_chat", failure, details, "errors.local.openChatFailed")) return;
    tellOfMessage(t("errors.local.openChatFailed"));
    link.handlers().onRequestFailed?.(syncError(chat));
  }
}

function receiveWarning(code: string, requestId: string): void {
  if (code !== "reply_truncated") return;
  const before = realtime().warning;
  realtime().receiveWarning({ code, request_id: requestId });
  // A repeated warning isn't shown again.
  if (realtime().warning === before) return;
  showFeedback({ kind: "warning", text: protocolErrorMessage(code), onDismiss: realtime().dismissWarning });
}
