import { t } from "@/core/i18n";
import type { JsonRecord } from "@/core/shared/json";
import { observedQueriesSettled } from "@/data/database/observe";
import type { ArrivalNotice } from "@/data/sync/arrivals";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import { ensureCompanionRevision } from "@/data/sync/pullSync";
import { useCompanionRealtimeStore, type RealtimeError } from "./realtimeStore";
import type { RealtimeContent } from "./transport";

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
  /** Called once the chat is in the local database. */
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

/** What the parts of the bridge need to know about their session. */
export interface RealtimeLink {
  userId: string;
  accessToken(): string;
  /** Call this each time, because the handlers can change. */
  handlers(): RealtimeBridgeHandlers;
  /**
   * False once the session has ended. Work that finishes later must then change nothing: the next bridge asks the
   * server again.
   */
  isLive(): boolean;
  /**
   * Changes with every change of the connection, so that work begun on an earlier connection doesn't affect the next.
   */
  connection(): number;
  /** Schedules another sync, because the device lacks something that the server has announced. */
  catchUpLater(): void;
}

/** Resolves once the device has the revision and the screen shows its rows. */
export async function reach(link: RealtimeLink, revision: unknown): Promise<void> {
  await ensureCompanionRevision(link.accessToken(), revisionOf(revision));
  await observedQueriesSettled();
}

/** Logs and shows a failed sync, and schedules another one. Returns false, and does nothing, if the session is over. */
export function syncFailed(
  link: RealtimeLink,
  event: string,
  failure: unknown,
  details: JsonRecord,
  textKey = "errors.local.syncSessionFailed",
): boolean {
  if (!link.isLive()) return false;
  companionSyncDiagnostics.error(event, failure, details);
  useCompanionRealtimeStore.getState().setLastError(t(textKey));
  link.catchUpLater();
  return true;
}

/** The error for a message that is on the server, but couldn't be synced to this device. */
export function syncError(request: { request_id: string; being_id: string; chat_id: string }): RealtimeError {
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

export function revisionOf(value: unknown): bigint {
  try {
    return BigInt(value as string);
  } catch {
    return 0n;
  }
}
