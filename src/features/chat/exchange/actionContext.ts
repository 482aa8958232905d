import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { refuseForbiddenContent } from "@/core/rpc/moderation";
import { currentSession } from "@/core/sessionGuard";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import type { ReplyReplacement } from "./chatView";

export interface ChatIdentity {
  beingId: string;
  chatId: string;
  /** Where the composer keeps the chat's text; empty for chats that keep no open send. */
  draftKey: string;
  enabled: boolean;
}

/** What the screen holds of its own while an action runs. */
export interface ChatScreen {
  /** Oldest first, as stored now. */
  storedMessages(): ChatMessage[];
  currentRequestId(): string;
  isFailureRetryable(): boolean;
  /** A reply is being made anew: typing shows at once. Null ends it. */
  replaceReply(replacement: ReplyReplacement | null): void;
}

export type Complaints = ReturnType<typeof createComplaints>;

/** How a chat says why something wasn't done. */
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
