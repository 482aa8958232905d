import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { refuseForbiddenContent } from "@/core/rpc/moderation";
import { currentSession } from "@/core/sessionGuard";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import type { ReplyReplacement } from "./chatView";

export interface ChatIdentity {
  beingId: string;
  chatId: string;
  /** Key under which the composer stores the chat's text. Empty for chats that don't record open sends. */
  draftKey: string;
  enabled: boolean;
}

/** What the actions need from the chat's screen while they run. */
export interface ChatScreen {
  /** Oldest first, as stored now. */
  storedMessages(): ChatMessage[];
  currentRequestId(): string;
  isFailureRetryable(): boolean;
  /** Shows that a reply is being regenerated, with the typing indicator at once. `null` ends it. */
  replaceReply(replacement: ReplyReplacement | null): void;
}

export type Complaints = ReturnType<typeof createComplaints>;

/** Shows in the chat why an action failed or was refused. */
export function createComplaints(chatId: string) {
  const guard = currentSession();

  function fail(text: string): false {
    if (guard.holds()) useCompanionRealtimeStore.getState().setChatError(chatId, text);
    return false;
  }

  function refuseContent(texts: string[], failedKey: string): boolean {
    try {
      refuseForbiddenContent(...texts);
      return false;
    } catch (failure) {
      fail(companionRPCErrorMessage(failure, failedKey));
      return true;
    }
  }

  return { fail, refuseContent };
}

export function errorName(failure: unknown): string {
  return failure instanceof Error ? failure.name : typeof failure;
}
