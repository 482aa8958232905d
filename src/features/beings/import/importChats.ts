import { desc, eq, inArray } from "drizzle-orm";
import type { CompanionClient } from "@/core/rpc/client";
import { createOnce } from "@/core/rpc/once";
import { companionDatabase } from "@/data/database";
import { isNewIn } from "@/data/database/newRows";
import { beings, chats, messages } from "@/data/database/schema";
import { syncCompanion } from "@/data/sync/pullSync";
import { useAppStore } from "@/session/store";
import { askForImport, uploadPatience } from "./askForImport";

type Request = Parameters<CompanionClient["importChatHistory"]>[0];
type Imported = Pick<
  Awaited<ReturnType<CompanionClient["importChatHistory"]>>,
  "importedChatCount" | "importedMessageCount" | "requiredRevision"
> & { being?: { beingId: string; name: string }; firstChat?: { chatId: string } };

const importOnce = createOnce<Imported>();

/** How to find chats, so many of them, that come from now on. */
async function newcomers(count: number) {
  const { db } = companionDatabase;
  const isNew = await isNewIn(chats);
  return async (): Promise<Imported | undefined> => {
    await syncCompanion(useAppStore.getState().accessToken ?? "");
    const found = await db.select().from(chats).where(isNew).orderBy(desc(chats.updatedAt)).limit(count);
    const [first] = found;
    if (!first || found.length !== count) return undefined;
    const [being] = await db.select().from(beings).where(eq(beings.id, first.beingId));
    const chatIds = found.map(({ id }) => id);
    return {
      being: being && { beingId: being.id, name: being.name },
      firstChat: { chatId: first.id },
      importedChatCount: count,
      importedMessageCount: await db.$count(messages, inArray(messages.chatId, chatIds)),
      requiredRevision: 0n,
    };
  };
}

/** Has the server import chats. When its answer gets lost, what it has made counts: nobody wants their chats twice. */
export async function importChats(request: Request): Promise<Imported> {
  const { content: file, ...choices } = request;
  const find = await newcomers(request.selectedConversationIndexes?.length ?? 0);
  const content = [useAppStore.getState().userId, file?.length, choices];
  const patienceMs = uploadPatience(file);
  return askForImport(
    (client) => importOnce({ content, send: () => client.importChatHistory(request), find, patienceMs }),
    patienceMs,
  );
}
