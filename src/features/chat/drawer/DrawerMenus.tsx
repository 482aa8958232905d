/*
 * Draws the open menu of the drawer over a backdrop, and the dialogs that follow from a chat's
 * menu. The parent owns which menu is open and passes it as `menu`, with the chat itself in
 * `menuChat`; only the chat to rename or delete is state here. Choosing a being, contact, renaming
 * and deleting close the menu first and then act, while entries that lead to another screen go
 * through `leaveFor` with the drawer's `onClose`.
 */
import { useState, type RefObject } from "react";
import type { HostInstance } from "react-native";
import { MenuBackdrop } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";
import { AccountMenu } from "./AccountMenu";
import { BeingMenu } from "./BeingMenu";
import { ChatMenu, type useChatMenuActions } from "./ChatMenu";
import { DeleteChatDialog } from "./DeleteChatDialog";
import { RenameChatDialog } from "./RenameChatDialog";
import { useLeaveFor } from "./useLeaveFor";

export type OpenMenu = { of: "beings" | "account" } | { of: "chat"; chatId: string };

type Anchor = RefObject<HostInstance | null>;
type ChatMenuActions = ReturnType<typeof useChatMenuActions>;

type DrawerMenusProps = {
  beings: BeingIdentity[];
  menu: OpenMenu | null;
  /**
   * Its presence alone shows the chat's menu, so it must be undefined while another menu or none
   * is open.
   */
  menuChat: ChatSummary | undefined;
  being: BeingIdentity | undefined;
  /**
   * Each menu is placed at its own anchor, with `drawer` as the container for all of them.
   */
  anchors: { drawer: Anchor; beingSelector: Anchor; account: Anchor; menuRow: Anchor };
  running: ChatMenuActions["running"];
  onRun: ChatMenuActions["run"];
  closeMenu: () => void;
  /** Closes the drawer. */
  onClose: () => void;
  onSelectBeing: (beingId: string) => void;
  onOpenContact: () => void;
};

/** Everything that opens over the drawer: its menus and their dialogs. */
export function DrawerMenus(props: DrawerMenusProps) {
  const { menu, menuChat, being, beings, anchors, running, onRun, closeMenu } = props;
  const { onClose, onSelectBeing, onOpenContact } = props;
  const { t } = useTranslation();
  const leaveFor = useLeaveFor(onClose);
  // Keeps the whole chat, because `closeMenu` runs before the dialog opens and `menuChat` may be
  // gone by then.
  const [renamed, setRenamed] = useState<ChatSummary | null>(null);
  const [deleted, setDeleted] = useState<ChatSummary | null>(null);
  return (
    <>
      {menu && <MenuBackdrop label={t("common.close")} onPress={closeMenu} />}
      {menu?.of === "beings" && (
        <BeingMenu
          anchor={anchors.beingSelector}
          container={anchors.drawer}
          beings={beings}
          current={being}
          onSelect={(choice) => {
            closeMenu();
            // Choosing the current being again only closes the menu. Identity is compared, so
            // `being` has to come from `beings`.
            if (choice !== being) onSelectBeing(choice.beingId);
          }}
          onManage={leaveFor("/beings")}
        />
      )}
      {menuChat && (
        <ChatMenu
          key={menuChat.chatId}
          anchor={anchors.menuRow}
          container={anchors.drawer}
          running={running}
          onRename={() => {
            closeMenu();
            setRenamed(menuChat);
          }}
          onRun={(action) => void onRun(action, menuChat.chatId)}
          onDelete={() => {
            closeMenu();
            setDeleted(menuChat);
          }}
        />
      )}
      {menu?.of === "account" && (
        <AccountMenu
          anchor={anchors.account}
          container={anchors.drawer}
          onOpenContact={() => {
            closeMenu();
            onOpenContact();
          }}
          onLeave={onClose}
        />
      )}
      {renamed && <RenameChatDialog key={renamed.chatId} chat={renamed} onClose={() => setRenamed(null)} />}
      {deleted && <DeleteChatDialog key={deleted.chatId} chat={deleted} onClose={() => setDeleted(null)} />}
    </>
  );
}
