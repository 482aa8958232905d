import { memo, startTransition, useDeferredValue, useEffect, useRef, useState } from "react";
import { StyleSheet, View, type HostInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";
import { systemClock } from "@/platform/clock";
import { useAppStore } from "@/session/store";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { OstrelLogo } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { AccountAvatar } from "./AccountAvatar";
import { useChatMenuActions } from "./ChatMenu";
import { DrawerMenus, type OpenMenu } from "./DrawerMenus";
import { LegacyChatImport } from "./LegacyChatImport";
import { LegacyMemoryImport } from "./LegacyMemoryImport";
import { currentBeing } from "./listedChats";
import { SurveyBanner } from "./SurveyBanner";
import { useDrawerPlaces } from "./useDrawerPlaces";
import { useHistoryItems } from "./useHistoryItems";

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

/** The drawer: the current being's chats, and entries that lead to other pages. */
export const HistoryDrawer = memo(function HistoryDrawer(props: HistoryDrawerProps) {
  // Deferred, because drawing a long list takes time: a chat that the user selects is drawn first.
  return <DrawerContent {...useDeferredValue(props)} />;
});

const DrawerContent = memo(function DrawerContent(props: HistoryDrawerProps) {
  const { open, beings, chats, currentBeingId, currentChatId, onClose } = props;
  const { t } = useTranslation();
  const isLegacyAccount = useAppStore((state) => state.me?.legacyAccount ?? false);
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  if (menu && !open) setMenu(null);

  const drawer = useRef<HostInstance>(null);
  const beingSelector = useRef<HostInstance>(null);
  const account = useRef<HostInstance>(null);
  const menuRow = useRef<HostInstance>(null);

  const being = currentBeing(beings, chats, currentBeingId, currentChatId);
  const places = useDrawerPlaces(being, onClose);
  const itsChats = chats.filter(({ beingId }) => beingId === being?.beingId);
  const shownChats = useListWhileOpen(itsChats, open);
  const menuChat = menu?.of === "chat" ? shownChats.find(({ chatId }) => chatId === menu.chatId) : undefined;
  const userLabel = props.userLabel || t("chat.defaultUserName");

  // The user may have opened another menu meanwhile.
  const closeMenuOf = (chatId: string) =>
    setMenu((open) => (open?.of === "chat" && open.chatId === chatId ? null : open));
  const { running, run } = useChatMenuActions(closeMenuOf);

  const history = useHistoryItems({
    chats: shownChats,
    currentChatId,
    menuChat,
    isBusy: running !== null,
    onOpen(chat) {
      onClose();
      if (chat.chatId !== currentChatId) props.onSelectChat(chat.chatId, chat.beingId);
    },
    onOpenMenu(chatId, row) {
      menuRow.current = row;
      setMenu({ of: "chat", chatId });
    },
  });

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
          // This slot stands right above the list, so the hint for an empty list belongs here, too.
          survey: (
            <>
              <SurveyBanner />
              {being && shownChats.length === 0 && <NoChats />}
            </>
          ),
          history,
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
      <DrawerMenus
        beings={beings}
        menu={menu}
        being={being}
        menuChat={menuChat}
        anchors={{ drawer, beingSelector, account, menuRow }}
        running={running}
        onRun={run}
        closeMenu={() => setMenu(null)}
        onClose={onClose}
        onSelectBeing={props.onSelectBeing}
        onOpenContact={props.onOpenContact}
      />
    </View>
  );
});

/** More than a screen shows. */
const ROWS_WHEN_CLOSED = 40;
/** After this time the drawer has finished opening or closing. */
const AT_REST_MS = 500;

/**
 * Returns the whole list only while the drawer is open. Hundreds of hidden rows would slow down the start, every change
 * of chat and every reply, and make the drawer stutter while it moves.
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
