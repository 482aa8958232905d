import { useRouter } from "expo-router";
import { useCallback, useMemo, useRef, useState, type ReactNode } from "react";
import { StyleSheet, View, type HostInstance } from "react-native";
import { BeingChatBackground, useBeingSurface } from "@/conversation/background";
import { ChatHeader } from "@/conversation/header/ChatHeader";
import type { MemoryLevel } from "@/conversation/header/memoryLevels";
import { MenuBackdrop } from "@/conversation/menus";
import { DrawerLockContext } from "@/conversation/voice/drawerLock";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { modelDisplayName } from "@/core/shared/modelLabels";
import type { BeingIdentity, ChatSummary } from "@/data/projections/chats";
import { useLocalModelCatalog } from "@/data/projections/modelCatalog";
import { useKeyboardVisible } from "@/platform/keyboard";
import {
  PageCapabilitiesContext,
  PresentationScope,
  useChatLayout,
  useInsets,
  usePresentationInteractionLock,
} from "@/slots/seam";
import { useInFront } from "@/ui/page";
import { useBackButton } from "@/ui/page/useBackButton";
import { useCountedDrawer } from "@/ui/sheets";
import { ContactSheet } from "@/ui/sheets/ContactSheet";
import { ChatCanvas, ChatSurfaceProvider } from "@/ui/surface";
import { HistoryDrawer } from "../drawer/HistoryDrawer";
import { chatHasUnreadReply, currentBeing } from "../drawer/listedChats";
import { MinorModeHistoryDrawer } from "../drawer/MinorModeHistoryDrawer";
import { MemoryStrengthMenu } from "./MemoryStrengthMenu";
import { MemoryTutorialSheet } from "./MemoryTutorialSheet";
import { SideDrawer } from "./SideDrawer";

/** The header's height below the status bar, with some room. */
const HEADER_ROOM = 66;

type ChatChromeProps = {
  beings: BeingIdentity[];
  chats: ChatSummary[];
  currentBeingId: string | null;
  /** Null on a being's home, where no chat is open. */
  currentChatId: string | null;
  userLabel: string;
  historyOpen: boolean;
  onHistoryOpenChange: (open: boolean) => void;
  onSelectBeing: (beingId: string) => void;
  onSelectChat: (chatId: string, beingId: string) => void;
  onNewChat: (beingId: string) => void;
  memoryLevel: MemoryLevel;
  memoryOffUnavailable?: boolean;
  onMemoryLevelChange: (level: MemoryLevel) => void;
  memoryLevelChanging: boolean;
  minorMode: boolean;
  attachmentMenuOpen?: boolean;
  onAttachmentMenuDismiss?: () => void;
  onPreviousUserMessage?: () => void;
  children?: ReactNode;
};

/** What surrounds every chat with a being: its background, the header and the drawer with the other chats. */
export function ChatChrome(props: ChatChromeProps) {
  return (
    <PresentationScope pageKind="chat">
      <Chrome {...props} />
    </PresentationScope>
  );
}

function Chrome(props: ChatChromeProps) {
  const { beings, chats, currentBeingId, currentChatId, minorMode, historyOpen, onHistoryOpenChange } = props;
  const being = currentBeing(beings, chats, currentBeingId, currentChatId);
  const attachmentMenuOpen = props.attachmentMenuOpen === true;
  const [memoryMenuOpen, setMemoryMenuOpen] = useState(false);
  if (memoryMenuOpen && attachmentMenuOpen) setMemoryMenuOpen(false);
  const [drawerLocked, setDrawerLocked] = useState(false);

  const typing = useKeyboardVisible();
  usePresentationInteractionLock(typing);
  const modelName = useModelName(being?.modelId || chats.find(({ chatId }) => chatId === currentChatId)?.modelId);
  const capabilities = usePageCapabilities(modelName, minorMode ? undefined : being?.beingId);
  const closeHistory = useCallback(() => onHistoryOpenChange(false), [onHistoryOpenChange]);
  useBackButton(closeHistory, historyOpen);
  useCountedDrawer(useInFront() && historyOpen);
  const [contactOpen, setContactOpen] = useState(false);
  const openContact = useCallback(() => setContactOpen(true), []);
  const officialQQGroups = useClientSettings(({ values }) => values.contact.officialQqGroups);

  const drawer = minorMode ? (
    <MinorModeHistoryDrawer
      being={being ?? null}
      userLabel={props.userLabel}
      onClose={closeHistory}
      onNewChat={props.onNewChat}
    />
  ) : (
    <HistoryDrawer
      open={historyOpen}
      beings={beings}
      chats={chats}
      currentBeingId={currentBeingId}
      currentChatId={currentChatId}
      userLabel={props.userLabel}
      onOpenContact={openContact}
      onClose={closeHistory}
      onSelectBeing={props.onSelectBeing}
      onSelectChat={props.onSelectChat}
      onNewChat={props.onNewChat}
    />
  );
  return (
    <PageCapabilitiesContext.Provider value={capabilities}>
      <SideDrawer
        open={historyOpen}
        onOpenChange={onHistoryOpenChange}
        locked={typing || attachmentMenuOpen || memoryMenuOpen || drawerLocked}
        drawer={drawer}
      >
        <BackgroundedCanvas being={being}>
          <DrawerLockContext value={setDrawerLocked}>
            <Screen
              {...props}
              attachmentMenuOpen={attachmentMenuOpen}
              being={being}
              modelName={modelName}
              onModelPress={capabilities.model.select?.onPress}
              memoryMenuOpen={memoryMenuOpen}
              onMemoryMenuOpenChange={setMemoryMenuOpen}
            />
          </DrawerLockContext>
        </BackgroundedCanvas>
      </SideDrawer>
      <ContactSheet visible={contactOpen} officialQQGroups={officialQQGroups} onClose={() => setContactOpen(false)} />
    </PageCapabilitiesContext.Provider>
  );
}

function BackgroundedCanvas({ being, children }: { being?: BeingIdentity; children: ReactNode }) {
  const { top } = useInsets();
  return (
    <ChatSurfaceProvider {...useBeingSurface(being)}>
      <ChatCanvas
        background={
          <BeingChatBackground
            beingId={being?.beingId}
            backgroundRef={being?.chatBackgroundRef}
            focalX={being?.chatBackgroundFocalX ?? 0.5}
            focalY={being?.chatBackgroundFocalY ?? 0.5}
            zoom={being?.chatBackgroundZoom ?? 1}
            freezeOnKeyboard
            retryInset={top + HEADER_ROOM}
          />
        }
      >
        {children}
      </ChatCanvas>
    </ChatSurfaceProvider>
  );
}

type ScreenProps = ChatChromeProps & {
  being?: BeingIdentity;
  modelName: string;
  onModelPress?: () => void;
  memoryMenuOpen: boolean;
  onMemoryMenuOpenChange: (open: boolean) => void;
};

/** The header above the chat, and the menu of the memory strength over both. */
function Screen(props: ScreenProps) {
  const { being, chats, currentChatId, minorMode, attachmentMenuOpen, memoryMenuOpen, onMemoryMenuOpenChange } = props;
  const { t } = useTranslation();
  const layout = useChatLayout();
  const screen = useRef<HostInstance>(null);
  const memoryAnchor = useRef<HostInstance>(null);
  const [tutorialOpen, setTutorialOpen] = useState(false);
  const closeMemoryMenu = () => onMemoryMenuOpenChange(false);

  return (
    <View ref={screen} style={[styles.fill, layout.screen]}>
      <View style={layout.header}>
        <ChatHeader
          uiEditable
          being={being ?? null}
          modelName={props.modelName}
          onModelPress={props.onModelPress}
          minorMode={minorMode}
          leftAccessibilityLabel={t("chat.openHistory")}
          leftBadge={chats.some((chat) => chat.beingId === being?.beingId && chatHasUnreadReply(chat, currentChatId))}
          onLeftPress={() => {
            closeMemoryMenu();
            props.onAttachmentMenuDismiss?.();
            props.onHistoryOpenChange(true);
          }}
          memoryLevel={props.memoryLevel}
          memoryMenuOpen={memoryMenuOpen}
          memoryLevelChanging={props.memoryLevelChanging}
          onMemoryPress={() => onMemoryMenuOpenChange(!memoryMenuOpen)}
          memoryAnchorRef={memoryAnchor}
          onPreviousUserMessage={props.onPreviousUserMessage}
        />
      </View>
      {attachmentMenuOpen && (
        <MenuBackdrop label={t("chat.closeAttachmentMenu")} onPress={() => props.onAttachmentMenuDismiss?.()} />
      )}
      {/* Above the backdrop, so that the composer and its menu still receive touches. */}
      <View style={[styles.fill, attachmentMenuOpen && styles.raised]} pointerEvents="box-none">
        {props.children}
      </View>
      {memoryMenuOpen && !minorMode && !props.historyOpen && (
        <>
          <MenuBackdrop label={t("common.close")} onPress={closeMemoryMenu} />
          <MemoryStrengthMenu
            anchor={memoryAnchor}
            container={screen}
            value={props.memoryLevel}
            memoryOffUnavailable={props.memoryOffUnavailable === true}
            onChange={(level) => {
              props.onMemoryLevelChange(level);
              closeMemoryMenu();
            }}
            onHelp={() => {
              closeMemoryMenu();
              setTutorialOpen(true);
            }}
            onUnavailable={() => {
              closeMemoryMenu();
              showFeedback({ kind: "info", text: t("chat.memoryOffUnavailableToast") });
            }}
          />
        </>
      )}
      <MemoryTutorialSheet visible={tutorialOpen && !minorMode} onClose={() => setTutorialOpen(false)} />
    </View>
  );
}

/** What a user's skin may show besides the header: the model's name and a way to choose another model. */
function usePageCapabilities(modelName: string, beingId: string | undefined) {
  const { t } = useTranslation();
  const router = useRouter();
  return useMemo(() => {
    const select = beingId && {
      label: t("chat.changeModel", { name: modelName }),
      onPress: () => router.navigate({ pathname: "/models", params: { beingId } }),
    };
    return { model: { name: modelName, select: select || undefined } };
  }, [t, router, modelName, beingId]);
}

function useModelName(modelId: string | undefined): string {
  const { t } = useTranslation();
  const model = useLocalModelCatalog().find(({ id }) => id === modelId);
  return modelDisplayName(model?.displayName ?? "", t).trim() || t("chat.modelNotSet");
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  raised: { zIndex: 31 },
});
