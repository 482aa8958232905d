import { useRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { conversationColumn, messageListContentStyle, type ChatFontSizeLevel } from "@/conversation/messages";
import { MessageViewport } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import {
  Presentation,
  PresentationIcon,
  useChatLayout,
  usePresentationEnvironment,
  type ComposerPresentationData,
  type DrawerPresentationData,
  type HeaderPresentationData,
  type MenuPresentationData,
} from "@/slots/seam";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { ChatTextInput, useChatInputLayout, chatComposerInputStyle } from "@/ui/input";
import { ChatCanvas } from "@/ui/surface";
import type { PreviewConversation } from "../previews/previewConversation";
import { action, ignore, press } from "./actions";
import { ChatRow, useSampleMessages } from "./ChatRows";
import { portraits, SampleAvatar } from "./people";

export function useHeaderData(longNames = false): HeaderPresentationData {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const memory = colors.memoryLevels.medium;
  return {
    name: t(longNames ? "previewSamples.longName" : "uiStudio.previewName"),
    modelName: t(longNames ? "previewSamples.longModelName" : "previewSamples.modelName"),
    memoryLabel: t("chat.memoryOfLevel", { level: t("chat.memoryLevels.medium") }),
    memoryColor: memory.text,
    staticIdentity: false,
    avatar: <SampleAvatar portrait={portraits.mira} size={30} />,
    avatarAction: action(t("uiStudio.previewName")),
    modelAction: action(t("previewSamples.modelName")),
    history: { ...action(t("chat.openHistory")), icon: "menu" },
    previous: longNames ? action(t("chat.previousMessage")) : undefined,
    memory: { ...action(t("chat.memoryStrength")), color: memory.icon },
    backgroundColor: "transparent",
    Icon: PresentationIcon,
  };
}

export type ComposerState = "empty" | "typed" | "streaming";

export function useComposerData(state: ComposerState): ComposerPresentationData {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { appearance } = usePresentationEnvironment();
  const value = state === "typed" ? t("previewSamples.draft") : "";
  const lines = value.split("\n").length;
  const inputLayout = useChatInputLayout(value, { minInputHeight: 20 + lines * 20 });
  return {
    Input: ChatTextInput,
    inputProps: {
      value,
      editable: false,
      placeholder: t("chat.composerPlaceholder"),
      placeholderTextColor: colors.muted,
      inputLayout,
      style: [chatComposerInputStyle, { fontFamily: appearance.text.body.fontFamily, color: colors.ink }],
    },
    inputHeight: inputLayout.inputHeight,
    maxHeight: inputLayout.maxContainerHeight,
    cornerRadius: 26,
    fill: colors.soft,
    attach: action(t("chat.addAttachment")),
    submit:
      state === "streaming"
        ? { ...action(t("chat.stopReply")), stopping: true }
        : { ...action(t("chat.sendMessage")), enabled: state === "typed" },
    footer: t("chat.aiDisclaimer"),
    counter: "",
    counterExceeded: false,
    Icon: PresentationIcon,
  };
}

export function useMenuData(): MenuPresentationData {
  const { t } = useTranslation();
  return {
    title: t("chat.memoryStrength"),
    description: t("chat.memoryStrengthDescription"),
    help: action(t("chat.memoryTutorial.open")),
    items: ["off", "low", "medium", "high"].map((level) => ({
      label: t(`chat.memoryLevels.${level}`),
      description: t(`chat.memoryLevels.${level}Description`),
      icon: level === "off" ? "circle" : "layers",
      selected: level === "medium",
      onPress: ignore,
    })),
    Icon: PresentationIcon,
  };
}

export function useDrawerData(): DrawerPresentationData {
  const { t } = useTranslation();
  const chats = [
    ["sourdough", "today"],
    ["tides", "today"],
    ["birthday", "yesterday"],
    ["cat", "pastSevenDays"],
    ["thesis", "earlier"],
  ] as const;
  return {
    logo: <OstrelLogo size={30} />,
    selectBeing: press(t("chat.chooseBeing")),
    beingAvatar: <SampleAvatar portrait={portraits.mira} size={28} />,
    beingName: t("uiStudio.previewName"),
    close: press(t("common.close")),
    newChat: press(t("chat.newConversation")),
    memoryEntry: press(t("previewSamples.entries.memory")),
    search: press(t("chat.searchConversations")),
    phoneEntry: press(t("previewSamples.entries.phone")),
    phoneUnread: "3",
    theaterEntry: press(t("previewSamples.entries.theater")),
    skinStudio: press(t("skinStudio.title")),
    history: chats.map(([id, group], index) => {
      const label = t(`previewSamples.chats.${id}`);
      const open = press(label);
      return {
        id,
        label,
        group: t(`chat.groups.${group}`),
        selected: index === 0,
        unread: index === 1,
        open,
        menu: open,
      };
    }),
    import: {},
    account: press(t("uiStudio.previewUser")),
    accountAvatar: <SampleAvatar portrait={portraits.cat} size={40} />,
    accountLabel: t("uiStudio.previewUser"),
    accountExpanded: false,
    labels: {
      newChat: t("chat.newConversation"),
      memory: t("previewSamples.entries.memory"),
      search: t("chat.searchConversations"),
      phone: t("previewSamples.entries.phone"),
      theater: t("previewSamples.entries.theater"),
      studio: t("skinStudio.title"),
      unread: t("chat.unreadReply"),
      import: "",
    },
    Icon: PresentationIcon,
  };
}

type ChatPageProps = {
  state?: string;
  conversation?: PreviewConversation;
  onPositioned?: () => void;
};

/** The chat as the app shows it, with what a menu, the drawer or the keyboard lay over it drawn in place. */
export function ChatPage({ state, conversation, onPositioned }: ChatPageProps) {
  const layout = useChatLayout();
  const header = useHeaderData();
  const composer = useComposerData(state === "streaming" ? "streaming" : state === "keyboard" ? "typed" : "empty");
  // In other states, all messages fit or nearly do, and the picture looks better if it starts with a whole message.
  const isLong = state === "keyboard" || state === "large-text";
  const fontSizeLevel: ChatFontSizeLevel | undefined = state === "large-text" ? "extraLarge" : undefined;
  return (
    <View style={styles.fill}>
      <ChatCanvas>
        <View style={[styles.fill, layout.screen]}>
          <View style={layout.header}>
            <Presentation name="Header" data={header} />
          </View>
          <View style={[styles.fill, layout.conversation]}>
            <View style={[styles.messages, isLong && scrolledToEnd.area, layout.messageArea]}>
              {conversation ? (
                <RealConversation conversation={conversation} onPositioned={onPositioned} />
              ) : (
                <SampleConversation fontSizeLevel={fontSizeLevel} streaming={state === "streaming"} />
              )}
            </View>
            <View style={[conversationColumn, layout.composer]}>
              <Presentation name="Composer" data={composer} />
            </View>
          </View>
          {state === "keyboard" && <Keyboard />}
        </View>
      </ChatCanvas>
      {state === "menu" && <MenuOverPage />}
      {state === "drawer" && <DrawerOverPage />}
    </View>
  );
}

type SampleConversationProps = { fontSizeLevel?: ChatFontSizeLevel; streaming?: boolean };

function SampleConversation({ fontSizeLevel, streaming }: SampleConversationProps) {
  const layout = useChatLayout();
  const messages = useSampleMessages();
  const shown = streaming ? messages.slice(0, 2) : messages;
  return (
    <View style={[messageListContentStyle, scrolledToEnd.content, layout.listContent]}>
      {shown.map(({ id }, index) => (
        <ChatRow
          key={id}
          messages={shown}
          index={index}
          streaming={streaming}
          fontSizeLevel={fontSizeLevel}
          withDates
        />
      ))}
    </View>
  );
}

type RealConversationProps = { conversation: PreviewConversation; onPositioned?: () => void };

function RealConversation({ conversation, onPositioned }: RealConversationProps) {
  const layout = useChatLayout();
  const { messages } = conversation;
  const isReported = useRef(false);
  return (
    <MessageViewport
      scopeKey="preview"
      data={messages}
      itemKey={({ id }) => id}
      initialIntent={{ kind: "latest" }}
      waitForInitialPosition
      contentContainerStyle={[messageListContentStyle, layout.listContent]}
      onPosition={() => {
        if (isReported.current) return;
        isReported.current = true;
        onPositioned?.();
      }}
      renderItem={({ index }) => <ChatRow messages={messages} index={index} conversation={conversation} withDates />}
    />
  );
}

/** A picture can't include the system's keyboard, so this shows how much space it takes. */
function Keyboard() {
  const { colors } = useTheme();
  const rows = [10, 9, 9, 5];
  return (
    <View style={{ height: 252, gap: 10, paddingTop: 12, paddingHorizontal: 5, backgroundColor: colors.hover }}>
      {rows.map((keys, row) => (
        <View key={row} style={{ flexDirection: "row", gap: 6, paddingHorizontal: row === 1 ? 18 : 0 }}>
          {Array.from({ length: keys }, (_, key) => (
            <View
              key={key}
              style={{
                flex: row === 3 && key === 2 ? 5 : 1,
                height: 42,
                borderRadius: 6,
                backgroundColor: colors.surfaceRaised,
              }}
            />
          ))}
        </View>
      ))}
    </View>
  );
}

function MenuOverPage() {
  const { width, safeArea } = usePresentationEnvironment();
  const menu = useMenuData();
  return (
    <View style={{ position: "absolute", top: safeArea.top + 56, right: 12, width: Math.min(286, width - 24) }}>
      <Presentation name="Menu" data={menu} />
    </View>
  );
}

function DrawerOverPage(): ReactNode {
  const { colors } = useTheme();
  const { width, safeArea } = usePresentationEnvironment();
  const drawer = useDrawerData();
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.overlay }]}>
      <View
        style={{
          flex: 1,
          width: Math.min(width * 0.83, 326),
          paddingTop: safeArea.top,
          paddingBottom: safeArea.bottom,
          overflow: "hidden",
          backgroundColor: colors.surface,
        }}
      >
        <View style={StyleSheet.absoluteFill}>
          <Presentation name="Background" data={{}} />
        </View>
        <Presentation name="Drawer" data={drawer} />
      </View>
    </View>
  );
}

/** Content that is too long shows its end, as a conversation does. */
export const scrolledToEnd = StyleSheet.create({
  area: { justifyContent: "flex-end" },
  content: { flexGrow: 0, minHeight: "100%" },
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  messages: { flex: 1, overflow: "hidden" },
});
