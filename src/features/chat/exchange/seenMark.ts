import { useEffect } from "react";
import { createSerialQueue } from "@/core/shared/async";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { storedChat } from "@/data/queries/chats";
import { newestMessageId } from "@/data/queries/messages";
import { syncCompanion } from "@/data/sync/pullSync";
import { serverClient } from "@/session/server/connection";

const enqueue = createSerialQueue();

/** Tells the server up to which message the user has seen a chat. A run that finds nothing new asks nothing. */
export async function markLocalChatSeen(chat: string, token: string | null): Promise<void> {
  const chatId = chat.trim();
  const accessToken = token?.trim();
  if (!chatId || !accessToken) return;
  await enqueue(chatId, async () => {
    const [newest, stored] = await Promise.all([newestMessageId(chatId), storedChat(chatId)]);
    if (!newest || BigInt(newest) <= BigInt(Math.floor(stored?.lastSeenMessageId ?? 0))) return;
    await serverClient().markChatSeen({ chatId, lastSeenMessageId: BigInt(newest) });
    await syncCompanion(accessToken);
  });
}

/** Marks an open chat as seen whenever its stored messages grow. */
export function useSeenMark(chatId: string, accessToken: string, stored: ChatMessage[]): void {
  const newestId = stored.at(-1)?.id;
  const count = stored.length;
  useEffect(() => {
    // Nobody sees a failure: the next message tries again.
    if (newestId) markLocalChatSeen(chatId, accessToken).catch(() => undefined);
  }, [newestId, count, chatId, accessToken]);
}
