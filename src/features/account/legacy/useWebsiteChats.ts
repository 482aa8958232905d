import type { ComponentProps } from "react";
import type { ChatImportSelection } from "@/beings/import/ChatImportSelection";
import { useWebsiteChatImport } from "@/beings/import/useWebsiteChatImport";

type WebsiteChats = {
  isWanted: boolean;
  /** Absent until the user has chosen: then everything comes along. */
  chosenIds: string[] | undefined;
  onChoose: (chatIds: string[]) => void;
};

/** The chats on the earlier website, and those of them that come along. */
export function useWebsiteChats({ isWanted, chosenIds, onChoose }: WebsiteChats) {
  const website = useWebsiteChatImport(isWanted);
  const conversations = website.preview?.conversations ?? [];
  const idsOf = (chats: typeof conversations) => chats.map(({ legacyChatId }) => legacyChatId);
  const chosen = conversations.filter(({ legacyChatId }) => chosenIds?.includes(legacyChatId) ?? true);
  const selected = new Set(chosen.map(({ index }) => index));
  const select: ComponentProps<typeof ChatImportSelection>["onChange"] = (change) => {
    const next = typeof change === "function" ? change(selected) : change;
    onChoose(idsOf(conversations.filter(({ index }) => next.has(index))));
  };
  return {
    ...website,
    conversations,
    selected,
    select,
    chatIds: idsOf(chosen),
    /** At least one is chosen, or there are none to choose from. */
    isDecided: website.preview !== undefined && (conversations.length === 0 || chosen.length > 0),
  };
}
