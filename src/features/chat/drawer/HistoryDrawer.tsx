import { memo, startTransition, useDeferredValue, useEffect, useRef, useState } from "react";
import { StyleSheet, View, type HostInstance } from "react-native";
import { MenuBackdrop } from "@/conversation/menus";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";
import { systemClock } from "@/platform/clock";
import { useAppStore } from "@/session/store";
import { Presentation, PresentationIcon, type DrawerHistoryItem } from "@/slots/seam";
import { OstrelLogo } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { AccountAvatar } from "./AccountAvatar";
import { AccountMenu } from "./AccountMenu";
import { BeingMenu } from "./BeingMenu";
import { ChatMenu, useChatMenuActions } from "./ChatMenu";
import { DeleteChatDialog } from "./DeleteChatDialog";
import { LegacyChatImport } from "./LegacyChatImport";
import { LegacyMemoryImport } from "./LegacyMemoryImport";
import { chatGroup, chatHasUnreadReply, currentBeing, startOfToday } from "./listedChats";
import { RenameChatDialog } from "./RenameChatDialog";
import { SurveyBanner } from "./SurveyBanner";
import { useDrawerPlaces } from "./useDrawerPlaces";
import { useLeaveFor } from "./useLeaveFor";

type HistoryDrawerProps = {
  open: boolean;
  beings: BeingIdentity[];
  /** Most recent first. */
  chats: ChatSummary[];
  currentBeingId: string | null;
  currentChatId: string | null;
  userLabel: string;
  onOpenContact: () => void;
  onClose: () => void;
  onSelectBeing: (beingId: string) => void;
  onSelectChat: (chatId: string, beingId: string) => void;
  onNewChat: (beingId: string) => void;
};

type OpenMenu = { of: "beings" | "account" } | { of: "chat"; chatId: string };

const titleOf = (chat: ChatSummary) => chat.title || chat.beingName;

/** The chats with the current being by day, and the way to everything around them. */
export const HistoryDrawer = memo(function HistoryDrawer(props: HistoryDrawerProps) {
  // A long list takes its time: the chat that was chosen in it comes first.
  return <DrawerContent {...useDeferredValue(props)} />;
});

const DrawerContent = memo(function DrawerContent(props: HistoryDrawerProps) {
  const { open, beings, chats, currentBeingId, currentChatId, onClose } = props;
  const { t } = useTranslation();
  const isLegacyAccount = useAppStore((state) => state.me?.legacyAccount ?? false);
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  if (menu && !open) setMenu(null);
  const [renamed, setRenamed] = useState<ChatSummary | null>(null);
  const [deleted, setDeleted] = useState<ChatSummary | null>(null);
  const closeMenu = () => setMenu(null);

  const drawer = useRef<HostInstance>(null);
  const beingSelector = useRef<HostInstance>(null);
  const account = useRef<HostInstance>(null);
  const rows = useRef(new Map<string, HostInstance>());
  const menuRow = useRef<HostInstance>(null);

  const being = currentBeing(beings, chats, currentBeingId, currentChatId);
  const places = useDrawerPlaces(being, onClose);
  const leaveFor = useLeaveFor(onClose);
  const itsChats = chats.filter(({ beingId }) => beingId === being?.beingId);
  const shownChats = useListWhileOpen(itsChats, open);
  const menuChat = menu?.of === "chat" ? shownChats.find(({ chatId }) => chatId === menu.chatId) : undefined;
  const midnight = startOfToday();
  const userLabel = props.userLabel || t("chat.defaultUserName");

  const openChatMenu = (chatId: string) => {
    menuRow.current = rows.current.get(chatId) ?? null;
    setMenu({ of: "chat", chatId });
  };
  // The user may have opened another menu meanwhile.
  const closeMenuOf = (chatId: string) =>
    setMenu((open) => (open?.of === "chat" && open.chatId === chatId ? null : open));
  const { running, run } = useChatMenuActions(closeMenuOf);

  const historyItem = (chat: ChatSummary): DrawerHistoryItem => {
    const { chatId, legacyImportState } = chat;
    const label = titleOf(chat);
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
        onPress: () => {
          onClose();
          if (chatId !== currentChatId) props.onSelectChat(chatId, chat.beingId);
        },
        onLongPress: () => openChatMenu(chatId),
      },
      menu: {
        accessibilityLabel: t("chat.openChatMenu", { name: label }),
        disabled: running !== null,
        onPress: (event) => {
          // In the browser the press would reach the row as well, and open the chat.
          event.stopPropagation();
          openChatMenu(chatId);
        },
      },
    };
  };

  return (
    <View ref={drawer} style={styles.fill}>
      <Presentation
        name="Drawer"
        locked={menu !== null}
        data={{
          ...places,
          logo: <OstrelLogo size={30} />,
          selectBeing: {
            ref: beingSelector,
            accessibilityLabel: t("chat.chooseBeing"),
            onPress: () => setMenu({ of: "beings" }),
          },
          beingAvatar: <IdentityAvatar being={being} size={28} />,
          beingName: beingNameOf(being),
          close: { accessibilityLabel: t("common.close"), onPress: onClose },
          newChat: {
            disabled: !being,
            onPress: () => {
              onClose();
              if (being) props.onNewChat(being.beingId);
            },
          },
          // This stands where the list begins.
          survey: (
            <>
              <SurveyBanner />
              {being && shownChats.length === 0 && <NoChats />}
            </>
          ),
          history: shownChats.map(historyItem),
          legacyImport: isLegacyAccount && (
            <>
              <LegacyChatImport onClose={onClose} />
              {being && <LegacyMemoryImport being={being} />}
            </>
          ),
          account: { ref: account, accessibilityLabel: userLabel, onPress: () => setMenu({ of: "account" }) },
          accountAvatar: <AccountAvatar />,
          accountLabel: userLabel,
          accountExpanded: menu?.of === "account",
          labels: {
            newChat: t("chat.newConversation"),
            search: t("chat.searchConversations"),
            unread: t("chat.unreadReply"),
            memory: t("hippocampus.ofBeing", { name: beingNameOf(being) }),
            phone: t("chat.phoneMode"),
            studio: t("skinStudio.title"),
            theater: t("roleplay.title"),
            import: t("import.title"),
          },
          Icon: PresentationIcon,
        }}
      />
      {menu && <MenuBackdrop label={t("common.close")} onPress={closeMenu} />}
      {menu?.of === "beings" && (
        <BeingMenu
          anchor={beingSelector}
          container={drawer}
          beings={beings}
          current={being}
          onSelect={(choice) => {
            closeMenu();
            if (choice !== being) props.onSelectBeing(choice.beingId);
          }}
          onManage={leaveFor("/beings")}
        />
      )}
      {menuChat && (
        <ChatMenu
          key={menuChat.chatId}
          anchor={menuRow}
          container={drawer}
          running={running}
          onRename={() => {
            closeMenu();
            setRenamed(menuChat);
          }}
          onRun={(action) => void run(action, menuChat.chatId)}
          onDelete={() => {
            closeMenu();
            setDeleted(menuChat);
          }}
        />
      )}
      {menu?.of === "account" && (
        <AccountMenu
          anchor={account}
          container={drawer}
          onOpenContact={() => {
            closeMenu();
            props.onOpenContact();
          }}
          onLeave={onClose}
        />
      )}
      {renamed && <RenameChatDialog key={renamed.chatId} chat={renamed} onClose={() => setRenamed(null)} />}
      {deleted && <DeleteChatDialog key={deleted.chatId} chat={deleted} onClose={() => setDeleted(null)} />}
    </View>
  );
});

/** More than a screen shows. */
const ROWS_WHEN_CLOSED = 40;
/** By then the drawer has come to rest, in or out. */
const AT_REST_MS = 500;

/**
 * The whole list once the drawer stands open. Hundreds of rows beyond the screen's edge would hold up the start, every
 * change of chat and every reply, and on the drawer's way they would make it stutter.
 */
function useListWhileOpen<Item>(items: Item[], open: boolean): Item[] {
  const [isWhole, setWhole] = useState(false);
  useEffect(() => {
    const timer = systemClock.setTimeout(() => startTransition(() => setWhole(open)), AT_REST_MS);
    return () => systemClock.clearTimeout(timer);
  }, [open]);
  return isWhole ? items : items.slice(0, ROWS_WHEN_CLOSED);
}

const NoChats = () => (
  <Text className="mt-8 text-center font-geist text-[13px]/[19px] text-ostrel-muted">
    {useTranslation().t("chat.noConversations")}
  </Text>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
