import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { sendOrFind } from "@/core/rpc/once";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { textOfMessage } from "@/data/queries/messages";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { requireConnection, serverClient } from "@/session/server/connection";
import { pullChanges, reachRevision } from "@/session/server/saving";
import { logKeyboardDiagnostic } from "@/ui/keyboard/keyboardDiagnostics";
import { errorName, type ChatIdentity, type ChatScreen, type Complaints } from "./actionContext";
import { setMutating, useChatLocks } from "./chatLocks";
import type { ReplyReplacement } from "./chatView";

const realtime = useCompanionRealtimeStore.getState;

interface Mutation {
  call(messageId: bigint): Promise<{ requiredRevision: bigint }>;
  /** How the stored messages show that the server has made this change, in case its answer gets lost. */
  trace: { id: string; isLeftBy(text: string | undefined): boolean };
  failedKey: string;
  syncFailedKey: string;
  /** The reply that this makes anew, if any. */
  replacement?: ReplyReplacement;
  /** If the new reply can't be synced now, show the old one again. */
  endsReplacementUnsynced?: boolean;
}

const goneMessage = (id: string) => ({ id, isLeftBy: (stored?: string) => stored === undefined });

/** Actions that change stored messages: edit, retry, delete and regenerate. */
export function createMessageChanges(
  { chatId, enabled }: ChatIdentity,
  screen: ChatScreen,
  { fail, refuseContent }: Complaints,
) {
  /** Syncs, then checks whether the server has already made the change. */
  async function isDone({ trace }: Mutation): Promise<boolean> {
    await pullChanges();
    return trace.isLeftBy(await textOfMessage(trace.id));
  }

  async function mutate(messageId: string, mutation: Mutation): Promise<boolean> {
    const { uiByChatId, streamByChatId } = realtime();
    const isBusy = useChatLocks.getState().mutating.has(chatId) || uiByChatId[chatId]?.typing || streamByChatId[chatId];
    // Only stored messages can be changed. A message that is still being sent has no numeric id.
    if (isBusy || !chatId || !/^\d+$/.test(messageId)) return false;
    if (!enabled) return fail(t("errors.local.serverUnavailable"));

    const { replacement } = mutation;
    const endReplacement = () => {
      if (!replacement) return;
      screen.replaceReply(null);
      realtime().setChatUI(chatId, { typing: false });
    };
    setMutating(chatId, true);
    realtime().setChatError(chatId, "");
    realtime().setReplyFailure(chatId, null);
    // Without a new replacement, this ends an earlier one whose reply was stopped before its first word.
    screen.replaceReply(replacement ?? null);
    if (replacement) realtime().setChatUI(chatId, { typing: true });
    try {
      await requireConnection();
      const { requiredRevision } = await sendOrFind(
        () => mutation.call(BigInt(messageId)),
        async () => ((await isDone(mutation)) ? { requiredRevision: 0n } : undefined),
      );
      await reachRevision(requiredRevision).catch(() => {
        if (mutation.endsReplacementUnsynced) endReplacement();
        fail(t(mutation.syncFailedKey));
      });
      return true;
    } catch (failure) {
      endReplacement();
      return fail(companionRPCErrorMessage(failure, mutation.failedKey));
    } finally {
      setMutating(chatId, false);
    }
  }

  const newestReplyId = () => {
    const newest = screen.storedMessages().at(-1);
    return newest?.role === "assistant" ? newest.id : null;
  };

  /** Editing a question regenerates its reply. With `historical`, only the text changes. */
  async function updateMessage(messageId: string, text: string, role: ChatMessage["role"], historical = false) {
    if (refuseContent([text.trim()], "errors.operations.updateMessageFailed")) return false;
    const restartsReply = role === "user" && !historical;
    const message = screen.storedMessages().find(({ id }) => id === messageId);
    // On a retry the text stays the same. The stored message must stay visible then, because a voice message may get
    // its transcript in the meantime.
    const edited = message && message.text !== text.trim() ? { ...message, text: text.trim() } : null;
    const replacedReplyId = restartsReply ? newestReplyId() : null;
    return mutate(messageId, {
      async call(id) {
        if (restartsReply) logKeyboardDiagnostic("message_edit_reply_start", { chatId, historical });
        try {
          return await serverClient().updateMessage({ messageId: id, text: text.trim(), allowHistorical: historical });
        } catch (failure) {
          const error = errorName(failure);
          if (restartsReply) logKeyboardDiagnostic("message_edit_reply_failed", { chatId, error });
          throw failure;
        }
      },
      failedKey: "errors.operations.updateMessageFailed",
      syncFailedKey: "errors.local.updateMessageSyncFailed",
      trace: replacedReplyId
        ? goneMessage(replacedReplyId)
        : { id: messageId, isLeftBy: (stored) => edited !== null && stored === edited.text },
      replacement: restartsReply ? { replacedReplyId, question: edited } : undefined,
    });
  }

  async function retryMessage(messageId: string): Promise<boolean> {
    const message = screen.storedMessages().find(({ id }) => id === messageId);
    if (message?.role !== "user" || !screen.isFailureRetryable()) return false;
    return updateMessage(messageId, message.text, "user");
  }

  const deleteMessage = (messageId: string) =>
    mutate(messageId, {
      call: (id) => serverClient().deleteMessage({ messageId: id }),
      trace: goneMessage(messageId),
      failedKey: "errors.operations.deleteMessageFailed",
      syncFailedKey: "errors.local.deleteMessageSyncFailed",
    });

  function regenerateMessage(messageId: string): Promise<boolean> {
    const stored = screen.storedMessages();
    const place = stored.findIndex(({ id }) => id === messageId);
    const question = stored.slice(0, Math.max(place, 0)).findLast(({ role }) => role === "user") ?? null;
    return mutate(messageId, {
      call: (id) => serverClient().regenerateLatestReply({ messageId: id }),
      trace: goneMessage(messageId),
      failedKey: "errors.operations.regenerateMessageFailed",
      syncFailedKey: "errors.local.regenerateMessageSyncFailed",
      replacement: { replacedReplyId: messageId, question },
      endsReplacementUnsynced: true,
    });
  }

  return { updateMessage, retryMessage, deleteMessage, regenerateMessage };
}
