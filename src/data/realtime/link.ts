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

/** What the parts of the bridge know of the session that they work for. */
export interface RealtimeLink {
  userId: string;
  accessToken(): string;
  /** Asked for at the moment of use. */
  handlers(): RealtimeBridgeHandlers;
  /** What was begun here and ends after the session has no more say: the next bridge asks the server anew. */
  isLive(): boolean;
  /** Another number with every change of the connection: what an earlier one had begun must not act on the next. */
  connection(): number;
  /** The device lacks something that the server told of: it is fetched later. */
  catchUpLater(): void;
}

/** Settles once the device has the revision and the screen its rows. */
export async function reach(link: RealtimeLink, revision: unknown): Promise<void> {
  await ensureCompanionRevision(link.accessToken(), revisionOf(revision));
  await observedQueriesSettled();
}

/** Logs and shows a failed sync, unless its session is over, and has it made good; tells whether it did. */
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

/** The message is on the server; only this device couldn't catch up with it. */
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
