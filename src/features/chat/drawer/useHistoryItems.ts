import { useRef } from "react";
import type { HostInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatSummary } from "@/data/projections/chats";
import type { DrawerHistoryItem } from "@/slots/seam";
import { chatGroup, chatHasUnreadReply, startOfToday } from "./listedChats";

type HistoryOptions = {
  chats: ChatSummary[];
  currentChatId: string | null;
  /** The chat whose menu is open. */
  menuChat: ChatSummary | undefined;
  isBusy: boolean;
  onOpen: (chat: ChatSummary) => void;
  /** `row` is where the menu is anchored. */
  onOpenMenu: (chatId: string, row: HostInstance | null) => void;
};

/** The drawer's list of chats, as skins are given it. */
export function useHistoryItems(options: HistoryOptions): DrawerHistoryItem[] {
  const { chats, currentChatId, menuChat, isBusy, onOpen, onOpenMenu } = options;
  const { t } = useTranslation();
  const rows = useRef(new Map<string, HostInstance>());
  const openMenu = (chatId: string) => onOpenMenu(chatId, rows.current.get(chatId) ?? null);
  const midnight = startOfToday();

  const historyItem = (chat: ChatSummary): DrawerHistoryItem => {
    const { chatId, legacyImportState } = chat;
    const label = chat.title || chat.beingName;
    const isWaiting = legacyImportState === "pending" || legacyImportState === "failed";
    return {
      id: chatId,
      label,
      group: t(`chat.groups.${chatGroup(chat, midnight)}`),
      selected: chatId === currentChatId,
      menuOpen: chat === menuChat,
      unread: chatHasUnreadReply(chat, currentChatId),
      failed: legacyImportState === "failed",
      status: isWaiting ? t(`chat.legacyImport.${legacyImportState}Badge`) : "",
      open: {
        accessibilityLabel: label,
        ref: (row) => {
          if (row) rows.current.set(chatId, row);
          else rows.current.delete(chatId);
        },
        onPress: () => onOpen(chat),
        onLongPress: () => openMenu(chatId),
      },
      menu: {
        accessibilityLabel: t("chat.openChatMenu", { name: label }),
        disabled: isBusy,
        onPress: (event) => {
          // In the browser the press would reach the row as well, and open the chat.
          event.stopPropagation();
          openMenu(chatId);
        },
      },
    };
  };
  return chats.map(historyItem);
}
