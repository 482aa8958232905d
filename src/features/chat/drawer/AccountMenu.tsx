import { useRouter, type Href } from "expo-router";
import type { RefObject } from "react";
import type { HostInstance } from "react-native";
import { ChatAnchoredMenu, MenuCard, MenuEntry } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import { useMailboxStore } from "@/session/mailbox";

type AccountMenuProps = {
  anchor: RefObject<HostInstance | null>;
  container: RefObject<HostInstance | null>;
  onOpenContact: () => void;
  /** Called before another screen opens. */
  onLeave: () => void;
};

export function AccountMenu({ anchor, container, onOpenContact, onLeave }: AccountMenuProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const unread = useMailboxStore(({ unreadCount }) => unreadCount);
  const leaveFor = (page: Href) => () => {
    onLeave();
    router.navigate(page);
  };
  return (
    <ChatAnchoredMenu above anchor={anchor} container={container} width={302}>
      <MenuCard>
        <MenuEntry
          icon="bookmark"
          label={t("growth.works")}
          description={t("growth.collectionHint")}
          onPress={leaveFor("/growth/works")}
        />
        <MenuEntry
          icon="gift"
          label={t("benefits.title")}
          description={t("benefits.menuHint")}
          onPress={leaveFor("/benefits")}
        />
        <MenuEntry
          icon="mail"
          label={t("chat.accountMenu.inbox")}
          description={
            unread > 0 ? t("chat.accountMenu.unreadMailbox", { count: unread }) : t("chat.accountMenu.inboxDescription")
          }
          onPress={leaveFor("/inbox")}
        />
        <MenuEntry
          icon="calendar"
          label={t("chat.accountMenu.checkIn")}
          description={t("chat.accountMenu.checkInDescription")}
          onPress={leaveFor("/check-in")}
        />
        <MenuEntry
          icon="user-plus"
          label={t("chat.accountMenu.invitations")}
          description={t("chat.accountMenu.invitationsDescription")}
          onPress={leaveFor("/invites")}
        />
        <MenuEntry
          icon="credit-card"
          label={t("chat.accountMenu.wallet")}
          description={t("chat.accountMenu.walletDescription")}
          onPress={leaveFor("/wallet")}
        />
        <MenuEntry
          icon="message-circle"
          label={t("chat.accountMenu.contact")}
          description={t("chat.accountMenu.contactDescription")}
          onPress={onOpenContact}
        />
        <MenuEntry
          icon="settings"
          label={t("chat.accountMenu.settings")}
          description={t("chat.accountMenu.settingsDescription")}
          onPress={leaveFor("/settings")}
        />
      </MenuCard>
    </ChatAnchoredMenu>
  );
}
