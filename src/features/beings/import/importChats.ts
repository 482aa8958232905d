import type { CompanionClient } from "@/core/rpc/client";
import { createOnce } from "@/core/rpc/once";
import { storedBeing } from "@/data/queries/beings";
import { countMessagesOfChats } from "@/data/queries/messages";
import { chatsFromNowOn } from "@/data/queries/newRows";
import { pullChanges } from "@/session/saving";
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
  const newChats = await chatsFromNowOn();
  return async (): Promise<Imported | undefined> => {
    await pullChanges();
    const found = (await newChats()).slice(0, count);
    const [first] = found;
    if (!first || found.length !== count) return undefined;
    const being = await storedBeing(first.beingId);
    return {
      being: being && { beingId: being.id, name: being.name },
      firstChat: { chatId: first.id },
      importedChatCount: count,
      importedMessageCount: await countMessagesOfChats(found.map(({ id }) => id)),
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
