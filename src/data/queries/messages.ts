import { and, asc, desc, eq, inArray, not, sql, type SQL } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { isOneOf } from "@/data/database/conditions";
import { observeQuery } from "@/data/database/observe";
import { idOrder, messages, type MessageModel } from "@/data/database/schema";
import { readMany } from "./readMany";

export type SpokenMessage = Pick<
  MessageModel,
  "id" | "beingId" | "chatId" | "role" | "text" | "attachmentsJSON" | "createdAt"
>;

const { id, beingId, chatId, role, text, attachmentsJSON, createdAt } = messages;
const spokenColumns = { id, beingId, chatId, role, text, attachmentsJSON, createdAt };
/** How many characters are read on either side of a keyword: more than a preview shows. */
const AROUND = 200;
/** More than a screen holds. */
const FIRST_FOUND = 30;
/** Matches are read in pages of this size, so that the app stays responsive. */
const FOUND_PAGE = 2_000;

/** What was said in a chat, oldest first. */
export const messagesOfChat = async (chat: string): Promise<SpokenMessage[]> =>
  companionDatabase.db
    .select(spokenColumns)
    .from(messages)
    .where(eq(chatId, chat))
    .orderBy(asc(idOrder(id)));

export type FoundMessage = Pick<MessageModel, "chatId" | "text"> & { messageId: string };

/**
 * The messages with a being that contain the exact keyword, by chat and newest first. The database does the search, and
 * returns only the text around the keyword. If there are many, the chats with the newest matches come first:
 * `showFirst` gets them while the others are still being searched.
 */
export async function messagesThatHold(
  being: string,
  keyword: string,
  showFirst: (found: FoundMessage[]) => void,
): Promise<FoundMessage[]> {
  const place = sql`instr(${text}, ${keyword})`;
  const excerpt = sql<string>`substr(${text}, max(1, ${place} - ${AROUND}), ${keyword.length + 2 * AROUND})`;
  const isSearched = and(eq(beingId, being), inArray(role, ["user", "assistant"]), sql`${place} > 0`);

  function read(limit: number, when?: SQL, last?: FoundMessage): Promise<FoundMessage[]> {
    const isOlder = last && sql`${idOrder(id)} < cast(${last.messageId} as integer)`;
    const found = companionDatabase.db
      .select({ messageId: id, chatId, text: excerpt.as("excerpt") })
      .from(messages)
      .where(and(isSearched, when, isOlder));
    return readMany(found.orderBy(desc(idOrder(id))).limit(limit));
  }
  async function readAll(when: SQL): Promise<FoundMessage[]> {
    const found: FoundMessage[] = [];
    for (let isMore = true; isMore;) {
      const page = await read(FOUND_PAGE, when, found.at(-1));
      found.push(...page);
      isMore = page.length === FOUND_PAGE;
    }
    return found;
  }

  const newest = await read(FIRST_FOUND);
  if (newest.length < FIRST_FOUND) return newest;
  const isAmongNewest = isOneOf(
    chatId,
    newest.map((message) => message.chatId),
  );
  const first = await readAll(isAmongNewest);
  showFirst(first);
  return [...first, ...(await readAll(not(isAmongNewest)))];
}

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
