import { and, asc, desc, eq, inArray, sql } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { isOneOf } from "@/data/database/conditions";
import { observeQuery } from "@/data/database/observe";
import { idOrder, messages, type MessageModel } from "@/data/database/schema";

export type SpokenMessage = Pick<
  MessageModel,
  "id" | "beingId" | "chatId" | "role" | "text" | "attachmentsJSON" | "createdAt"
>;

const { id, beingId, chatId, role, text, attachmentsJSON, createdAt } = messages;
const spokenColumns = { id, beingId, chatId, role, text, attachmentsJSON, createdAt };

/** What was said in a chat, oldest first. */
export const messagesOfChat = async (chat: string): Promise<SpokenMessage[]> =>
  companionDatabase.db
    .select(spokenColumns)
    .from(messages)
    .where(eq(chatId, chat))
    .orderBy(asc(idOrder(id)));

/** The database does the looking, exactly as the keyword is written: only what matches reaches the app. */
export const messagesThatHold = async (being: string, keyword: string) =>
  companionDatabase.db
    .select({ messageId: id, chatId, text })
    .from(messages)
    .where(and(eq(beingId, being), inArray(role, ["user", "assistant"]), sql`instr(${text}, ${keyword}) > 0`))
    .orderBy(desc(idOrder(id)));

export async function textOfMessage(messageId: string): Promise<string | undefined> {
  const [message] = await companionDatabase.db.select({ text }).from(messages).where(eq(id, messageId));
  return message?.text;
}

export async function newestMessageId(chat: string): Promise<string | undefined> {
  const newest = companionDatabase.db
    .select({ id })
    .from(messages)
    .where(eq(chatId, chat))
    .orderBy(desc(idOrder(id)));
  const [message] = await newest.limit(1);
  return message?.id;
}

export const countMessagesOfChats = (chats: string[]) => companionDatabase.db.$count(messages, isOneOf(chatId, chats));

/** Calls the listener when the message that this request has sent is on the device, also when it is there already. */
export function onMessageStored(requestId: string, listener: () => void): () => void {
  const stored = companionDatabase.db.select({ id }).from(messages).where(eq(messages.clientMessageId, requestId));
  return observeQuery(stored, (rows) => {
    if (rows.length > 0) listener();
  });
}
