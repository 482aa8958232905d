import { eq, notInArray } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { chats, type ChatModel } from "@/data/database/schema";

export async function storedChat(chatId: string): Promise<ChatModel | undefined> {
  const [chat] = await companionDatabase.db.select().from(chats).where(eq(chats.id, chatId));
  return chat;
}

/** Titles of the chats that were imported from the earlier website. */
export async function titlesFromWebsite(): Promise<string[]> {
  const isFromWebsite = notInArray(chats.legacyImportState, ["", "none"]);
  const rows = await companionDatabase.db.select({ title: chats.title }).from(chats).where(isFromWebsite);
  return rows.map(({ title }) => title);
}

/** How far the import of this chat from the earlier website has come; "" for a chat that isn't on the device. */
export function observeLegacyImportState(chatId: string, listener: (state: string) => void): () => void {
  const row = companionDatabase.db
    .select({ id: chats.id, state: chats.legacyImportState })
    .from(chats)
    .where(eq(chats.id, chatId));
  return observeQuery(row, ([found]) => listener(found?.state ?? ""), { columns: ["state"] });
}
