/*
 * Lists the account pages and the contact sheet in a menu. The table `entries` decides the order,
 * icons, texts and targets: an entry with a page goes through `leaveFor`, one without calls
 * `onOpenContact`. The texts in the table are translation keys, looked up only while rendering,
 * because `t` comes from a hook.
 */
import type { Href } from "expo-router";
import type { RefObject } from "react";
import type { HostInstance } from "react-native";
import { ChatAnchoredMenu, MenuCard, MenuEntry } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import { useMailboxStore } from "@/session/account/mailbox";
import { useLeaveFor } from "./useLeaveFor";

type AccountMenuProps = {
  anchor: RefObject<HostInstance | null>;
  container: RefObject<HostInstance | null>;
  onOpenContact: () => void;
  /** Called before another screen opens. */
  onLeave: () => void;
};

/** The entry without a page ("contact") opens a sheet. */
const entries: { icon: string; label: string; description: string; page?: Href }[] = [
  { icon: "bookmark", label: "growth.works", description: "growth.collectionHint", page: "/growth/works" },
  { icon: "gift", label: "benefits.title", description: "benefits.menuHint", page: "/benefits" },
  accountEntry("mail", "inbox", "/inbox"),
  accountEntry("calendar", "checkIn", "/check-in"),
  accountEntry("user-plus", "invitations", "/invites"),
  accountEntry("credit-card", "wallet", "/wallet"),
  accountEntry("message-circle", "contact"),
  accountEntry("settings", "settings", "/settings"),
];

/**
 * Has to stay a function declaration: `entries` above calls it while the module loads, which works
 * through hoisting, and a `const` arrow function would throw there. "inbox" gives the label
 * `chat.accountMenu.inbox` and the description `chat.accountMenu.inboxDescription`.
 */
function accountEntry(icon: string, name: string, page?: Href) {
  const label = `chat.accountMenu.${name}`;
  return { icon, label, description: `${label}Description`, page };
}

export function AccountMenu({ anchor, container, onOpenContact, onLeave }: AccountMenuProps) {
  const { t } = useTranslation();
  const leaveFor = useLeaveFor(onLeave);
  // A count above 0 replaces the description of the inbox entry, which is recognized by its page
  // "/inbox".
  const unread = useMailboxStore(({ unreadCount }) => unreadCount);
  return (
    <ChatAnchoredMenu above anchor={anchor} container={container} width={302}>
      <MenuCard>
        {entries.map(({ icon, label, description, page }) => (
          <MenuEntry
            key={label}
            icon={icon}
            label={t(label)}
            description={
              page === "/inbox" && unread > 0 ? t("chat.accountMenu.unreadMailbox", { count: unread }) : t(description)
            }
            onPress={page ? leaveFor(page) : onOpenContact}
          />
        ))}
      </MenuCard>
    </ChatAnchoredMenu>
  );
}
