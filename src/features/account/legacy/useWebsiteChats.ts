import type { ComponentProps } from "react";
import type { ChatImportSelection } from "@/beings/websiteChats/ChatImportSelection";
import { useWebsiteChatImport } from "@/beings/websiteChats/useWebsiteChatImport";

type WebsiteChats = {
  isWanted: boolean;
  /** Absent until the user has chosen: until then all chats count as chosen. */
  chosenIds: string[] | undefined;
  onChoose: (chatIds: string[]) => void;
};

/** Loads the chats of the earlier website and holds which of them the user imports. */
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
    /** True when the user can continue: at least one chat is chosen, or the website has none. */
    isDecided: website.preview !== undefined && (conversations.length === 0 || chosen.length > 0),
  };
}
