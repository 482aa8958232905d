import { desc, eq } from "drizzle-orm";
import { getCompanionClient } from "@/core/rpc/client";
import { createSerialQueue } from "@/core/shared/async";
import { companionDatabase } from "@/data/database";
import { chats, idOrder, messages } from "@/data/database/schema";
import { syncCompanion } from "@/data/sync/pullSync";

const enqueue = createSerialQueue();

/** Tells the server up to which message the user has seen a chat. A run that finds nothing new asks nothing. */
export async function markLocalChatSeen(chat: string, token: string | null): Promise<void> {
  const chatId = chat.trim();
  const accessToken = token?.trim();
  if (!chatId || !accessToken) return;
  await enqueue(chatId, async () => {
    const { db } = companionDatabase;
    const inChat = eq(messages.chatId, chatId);
    const newest = db
      .select({ id: messages.id })
      .from(messages)
      .where(inChat)
      .orderBy(desc(idOrder(messages.id)));
    const [[highest], [seen]] = await Promise.all([
      newest.limit(1),
      db.select({ lastSeen: chats.lastSeenMessageId }).from(chats).where(eq(chats.id, chatId)),
    ]);
    if (!highest || BigInt(highest.id) <= BigInt(Math.floor(seen?.lastSeen ?? 0))) return;
    await getCompanionClient({ accessToken }).markChatSeen({ chatId, lastSeenMessageId: BigInt(highest.id) });
    await syncCompanion(accessToken);
  });
}
