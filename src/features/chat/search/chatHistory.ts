import { and, asc, desc, eq, inArray, sql } from "drizzle-orm";
import { historySearchPreview } from "@/conversation/search/historySearch";
import { companionDatabase } from "@/data/database";
import { idOrder, messages, type MessageModel } from "@/data/database/schema";
import type { ChatSummary } from "@/data/projections/chats";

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

export type HistoryMessage = Pick<MessageModel, "id" | "role" | "text" | "attachmentsJSON" | "createdAt">;

const spoken = inArray(messages.role, ["user", "assistant"]);

/**
 * Every message with a being that holds the keyword exactly as written, by chat; the chat with the newest match comes
 * first. The database does the looking: only what matches reaches the app.
 */
export async function searchChatHistory(
  beingId: string,
  keyword: string,
  chats: readonly Pick<ChatSummary, "beingId" | "chatId" | "title" | "beingName">[],
): Promise<HistorySearchGroup[]> {
  const found = await companionDatabase.db
    .select({ messageId: messages.id, chatId: messages.chatId, text: messages.text })
    .from(messages)
    .where(and(eq(messages.beingId, beingId), spoken, sql`instr(${messages.text}, ${keyword}) > 0`))
    .orderBy(desc(idOrder(messages.id)));
  const available = new Map(chats.filter((chat) => chat.beingId === beingId).map((chat) => [chat.chatId, chat]));
  const groups = new Map<string, HistorySearchGroup>();
  for (const { messageId, chatId, text } of found) {
    const chat = available.get(chatId);
    if (!chat) continue;
    const group = groups.get(chatId) ?? { chatId, title: chat.title || chat.beingName, matches: [] };
    groups.set(chatId, group);
    group.matches.push({ messageId, chatId, preview: historySearchPreview(text, keyword) });
  }
  return [...groups.values()];
}

/** What was said in a chat, oldest first. */
export function readChatHistory(beingId: string, chatId: string): Promise<HistoryMessage[]> {
  const { id, role, text, attachmentsJSON, createdAt } = messages;
  return companionDatabase.db
    .select({ id, role, text, attachmentsJSON, createdAt })
    .from(messages)
    .where(and(eq(messages.chatId, chatId), eq(messages.beingId, beingId), spoken))
    .orderBy(asc(idOrder(messages.id)));
}
