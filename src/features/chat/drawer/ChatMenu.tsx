/*
 * Offers to rename, copy, download or delete a chat. The hook keeps track of the one copy or
 * download that may run, and the menu only draws that state: the running entry is busy and the
 * others are disabled. Since the hook is separate from the menu, its caller can keep it while
 * menus open and close.
 */
import { useRef, useState, type RefObject } from "react";
import type { HostInstance } from "react-native";
import { ChatAnchoredMenu, MenuCard, MenuEntry } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import { copyChat, downloadChat } from "./chatOperations";

type ChatAction = "copy" | "download";

/** Copies and downloads chats, one at a time. A chat's menu stays open until its copy or its file is there. */
export function useChatMenuActions(closeMenuOf: (chatId: string) => void) {
  const [running, setRunning] = useState<ChatAction | null>(null);
  // A ref, because a second quick tap can come before `running` is drawn.
  const isRunning = useRef(false);
  const run = async (action: ChatAction, chatId: string) => {
    // A call during a running action is dropped, not queued.
    if (isRunning.current) return;
    isRunning.current = true;
    setRunning(action);
    // The id goes along so that `closeMenuOf` can tell whose work is done, even if another chat's
    // menu is open by then.
    const close = () => closeMenuOf(chatId);
    // A copy is handed `close`, while for a download it runs once the promise resolves.
    await (action === "copy" ? copyChat(chatId, close) : downloadChat(chatId).then(close));
    isRunning.current = false;
    setRunning(null);
  };
  return { running, run };
}

type ChatMenuProps = {
  anchor: RefObject<HostInstance | null>;
  container: RefObject<HostInstance | null>;
  /**
   * With null, all four entries can be used.
   */
  running: ChatAction | null;
  onRename: () => void;
  onRun: (action: ChatAction) => void;
  onDelete: () => void;
};

export function ChatMenu({ anchor, container, running, onRename, onRun, onDelete }: ChatMenuProps) {
  const { t } = useTranslation();
  return (
    <ChatAnchoredMenu anchor={anchor} container={container} width={210}>
      <MenuCard>
        <MenuEntry icon="edit-2" label={t("chat.renameConversation")} disabled={running !== null} onPress={onRename} />
        <MenuEntry
          icon="copy"
          label={t("chat.copyConversation")}
          busy={running === "copy"}
          disabled={running === "download"}
          onPress={() => onRun("copy")}
        />
        <MenuEntry
          icon="download"
          label={t("chat.downloadConversation")}
          busy={running === "download"}
          disabled={running === "copy"}
          onPress={() => onRun("download")}
        />
        <MenuEntry icon="trash-2" label={t("chat.deleteConversation")} disabled={running !== null} onPress={onDelete} />
      </MenuCard>
    </ChatAnchoredMenu>
  );
}
