/*
 * Hands out one conversation per user, card and chat, and creates it on first use. Each gets its
 * composer text and its unconfirmed line from the chat draft store, under two keys. The map
 * belongs to one session and is emptied when that session no longer holds.
 */
import { showFeedback } from "@/core/feedback/feedback";
import { refuseForbiddenContent } from "@/core/rpc/moderation";
import { currentSession } from "@/core/sessionGuard";
import { parseRecord } from "@/core/shared/json";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { systemClock } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import { createConversation, type Conversation } from "./conversation";

/**
 * The chats that the signed-in user has opened, with their open requests. A user who returns finds them as they were.
 */
const conversations = new Map<string, Conversation>();
let session = currentSession();

export const lineKey = (cardId: string, chatId: string) =>
  `roleplay:${useAppStore.getState().userId}:${cardId}:${chatId}`;

export function openConversation(cardId: string, chatId: string): Conversation {
  // Has to come before the lookup: a known conversation keeps the `holds` of the session it was
  // made in, and drops the answers to its requests once that returns false.
  if (!session.holds()) {
    conversations.clear();
    session = currentSession();
  }
  const key = lineKey(cardId, chatId);
  const known = conversations.get(key);
  // A chat marked as gone isn't reused; the new conversation takes its place in the map.
  if (known && !known.store.getState().isGone) return known;
  const { hydrate, setDraft, clearDraft } = useChatDraftStore.getState();
  // Reads the store's state anew each time, since a copy of `drafts` taken here could be outdated
  // by later typing.
  const textOf = (draftKey: string) => useChatDraftStore.getState().drafts[draftKey] ?? "";
  const sentKey = `${key}:sent`;
  const conversation = createConversation({
    cardId,
    chatId,
    client: serverClient,
    clock: systemClock,
    newId: randomUUID,
    holds: session.holds,
    checkText: refuseForbiddenContent,
    line: {
      read: () => textOf(key),
      write: (text) => (text ? setDraft(key, text) : clearDraft(key)),
    },
    keepSent: (line) => (line ? setDraft(sentKey, JSON.stringify(line)) : clearDraft(sentKey)),
    tell: (kind, text) => showFeedback({ kind, text }),
  });
  // The stored line is read only after `hydrate` has finished, while the caller already has the
  // conversation. `resume` does nothing if another request is pending by then.
  void hydrate().then(() => {
    const { id, text } = parseRecord(textOf(sentKey)) ?? {};
    if (typeof id === "string" && typeof text === "string") conversation.resume({ id, text });
  });
  conversations.set(key, conversation);
  return conversation;
}
