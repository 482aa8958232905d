import { historySearchPreview } from "@/conversation/search/historySearch";
import type { ChatSummary } from "@/data/projections/chats";
import { messagesOfChat, messagesThatHold, type FoundMessage, type SpokenMessage } from "@/data/queries/messages";

export type HistorySearchMatch = {
  messageId: string;
  chatId: string;
  preview: string;
};

export type HistorySearchGroup = {
  chatId: string;
  title: string;
  /** Newest first. */
  matches: HistorySearchMatch[];
};

/**
 * Finds every message with a being that contains the keyword, grouped by chat, with the newest match first. If there
 * are many, `showFirst` receives the first chats while the search continues.
 */
export async function searchChatHistory(
  beingId: string,
  keyword: string,
  chats: readonly Pick<ChatSummary, "beingId" | "chatId" | "title" | "beingName">[],
  showFirst: (groups: HistorySearchGroup[]) => void = () => undefined,
): Promise<HistorySearchGroup[]> {
  const available = new Map(chats.filter((chat) => chat.beingId === beingId).map((chat) => [chat.chatId, chat]));
  const group = (found: FoundMessage[]) => {
    const groups = new Map<string, HistorySearchGroup>();
    for (const { messageId, chatId, text } of found) {
      const chat = available.get(chatId);
      if (!chat) continue;
      const group = groups.get(chatId) ?? { chatId, title: chat.title || chat.beingName, matches: [] };
      groups.set(chatId, group);
      group.matches.push({ messageId, chatId, preview: historySearchPreview(text, keyword) });
    }
    return [...groups.values()];
  };
  return group(await messagesThatHold(beingId, keyword, (first) => showFirst(group(first))));
}

/** What was said in a chat, oldest first. */
export async function readChatHistory(beingId: string, chatId: string): Promise<SpokenMessage[]> {
  const messages = await messagesOfChat(chatId);
  return messages.filter((message) => message.beingId === beingId && ["user", "assistant"].includes(message.role));
}
