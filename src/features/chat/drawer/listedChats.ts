import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";

const DAY_MS = 86_400_000;

type ChatGroup = "today" | "yesterday" | "pastSevenDays" | "earlier";

/** The being that a chat screen is about: the chosen one, or else the most likely one. */
export function currentBeing(
  beings: BeingIdentity[],
  chats: ChatSummary[],
  beingId: string | null,
  chatId: string | null,
): BeingIdentity | undefined {
  const find = (id: string | null | undefined) => beings.find((being) => being.beingId === id);
  return (
    find(beingId) ??
    find(chats.find((chat) => chat.chatId === chatId)?.beingId) ??
    beings.find((being) => being.isCurrent) ??
    beings[0]
  );
}

/**
 * Whether the being has written something that the user hasn't seen. In a chat that was never opened, for example after
 * an import, every message counts as unread. There, only a message that the being wrote by itself counts.
 */
export function chatHasUnreadReply(chat: ChatSummary, currentChatId: string | null): boolean {
  if (chat.unreadCount <= 0 || chat.previewRole !== "assistant" || chat.chatId === currentChatId) return false;
  return chat.lastSeenMessageId > 0 || chat.previewClientMessageId.startsWith("behavior:");
}

/** The last midnight on this device. */
export const startOfToday = (now = new Date()) => new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();

export function chatGroup({ lastInteractionAt }: Pick<ChatSummary, "lastInteractionAt">, midnight: number): ChatGroup {
  if (lastInteractionAt >= midnight) return "today";
  if (lastInteractionAt >= midnight - DAY_MS) return "yesterday";
  return lastInteractionAt >= midnight - 7 * DAY_MS ? "pastSevenDays" : "earlier";
}
