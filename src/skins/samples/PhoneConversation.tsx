import type { ReactNode } from "react";
import { Image, StyleSheet, View, type TextStyle, type ViewStyle } from "react-native";
import { BubbleSurface, PhoneMessageText } from "@/conversation/messages";
import { defaultBubblePreferences } from "@/conversation/messages/bubble/bubblePreferences";
import { useBubbleLook } from "@/conversation/phone/PhoneBubble";
import { PhoneMessageStatus } from "@/conversation/phone/PhoneMessageStatus";
import { PhonePageFrame } from "@/conversation/phone/PhonePageFrame";
import { phoneStickerPanelHeight } from "@/conversation/stickers";
import { useTranslation } from "@/core/i18n";
import {
  PhonePresentationIcon,
  Presentation,
  PresentationIcon,
  useChatLayout,
  useCustomPresentation,
  type PhoneComposerPresentationData,
  type PhoneConversationHeaderPresentationData,
  type PhoneMessageKind,
  type PhonePanelItemPresentationData,
  type PhonePanelPresentationData,
} from "@/slots/seam";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";
import { action, ignore } from "./actions";
import { scrolledToEnd, useComposerData, type ComposerState } from "./ChatPage";
import { portraits, SampleAvatar } from "./people";

export function useConversationHeaderData(): PhoneConversationHeaderPresentationData {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return {
    back: { ...action(t("common.back")), icon: "chevron-left" },
    name: t("previewSamples.contacts.rabbit"),
    modelName: t("previewSamples.modelName"),
    avatar: <SampleAvatar portrait={portraits.rabbit} size={30} />,
    avatarAction: action(t("previewSamples.contacts.rabbit")),
    modelAction: action(t("previewSamples.modelName")),
    staticIdentity: false,
    accessory: (
      <View style={styles.iconBox}>
        <PresentationIcon name="more-horizontal" size={20} color={colors.secondary} />
      </View>
    ),
    backgroundColor: "transparent",
    Icon: PresentationIcon,
  };
}

type SamplePhoneMessage = {
  role: "user" | "assistant";
  kind: PhoneMessageKind | "withdrawn";
  text: string;
};

/** Newest first. The newest one is still being sent. */
export function useSamplePhoneMessages(): SamplePhoneMessage[] {
  const { t } = useTranslation();
  return [
    { role: "user", kind: "text_message", text: t("previewSamples.phone.second") },
    { role: "assistant", kind: "text_message", text: t("previewSamples.phone.first") },
    { role: "assistant", kind: "withdrawn", text: t("previewSamples.phone.withdrawn") },
    { role: "user", kind: "image_message", text: "" },
    { role: "user", kind: "sticker_message", text: "" },
  ];
}

/** One message of the phone, with its body as the phone itself makes it. */
export function PhoneRow({ message, isSending = false }: { message: SamplePhoneMessage; isSending?: boolean }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const custom = useCustomPresentation(true);
  const { role, kind, text } = message;
  const isWithdrawn = kind === "withdrawn";
  const quote = `${t("phone.quoteMessage")} · ${t("uiStudio.previewUser")}`;

  const body = (contentStyle: ViewStyle | undefined, textStyle: TextStyle) => {
    if (isWithdrawn) return <PhoneMessageText text={text} style={{ fontSize: 12, color: colors.muted }} />;
    if (kind === "sticker_message") return <OstrelLogo size={72} />;
    return (
      <PhoneBubble role={role} contentStyle={contentStyle}>
        {kind === "image_message" ? (
          <Image source={portraits.rabbit} resizeMode="cover" style={{ width: 108, height: 82, borderRadius: 8 }} />
        ) : (
          <PhoneMessageText text={text} style={custom ? textStyle : undefined} />
        )}
      </PhoneBubble>
    );
  };
  return (
    <Presentation
      name="PhoneMessage"
      data={{
        role,
        kind: isWithdrawn ? "text_message" : kind,
        withdrawn: isWithdrawn,
        showAvatar: true,
        avatar: !isWithdrawn && (
          <SampleAvatar portrait={role === "user" ? portraits.cat : portraits.rabbit} size={32} />
        ),
        customBubble: custom,
        body,
        quote: isSending && kind === "text_message" && (
          <ProductText role="caption" tone="muted" style={{ marginTop: 4 }}>
            {quote}
          </ProductText>
        ),
        status: !isWithdrawn && (
          <PhoneMessageStatus
            sending={isSending}
            abandoned={kind === "image_message"}
            onRetry={kind === "sticker_message" ? ignore : undefined}
          />
        ),
      }}
    />
  );
}

type PhoneBubbleProps = { role: SamplePhoneMessage["role"]; contentStyle?: ViewStyle; children?: ReactNode };

function PhoneBubble({ role, contentStyle, children }: PhoneBubbleProps) {
  const custom = useCustomPresentation(true);
  const look = useBubbleLook(role === "user", undefined, custom);
  if (custom) {
    return (
      <BubbleSurface preferences={defaultBubblePreferences} style={contentStyle}>
        {children}
      </BubbleSurface>
    );
  }
  return <BubbleSurface style={{ paddingHorizontal: 13, paddingVertical: 9, ...look.style }}>{children}</BubbleSurface>;
}

export function usePhoneComposerData(state: ComposerState | "quote" | "stickers"): PhoneComposerPresentationData {
  const { t } = useTranslation();
  const data = useComposerData(state === "typed" ? "typed" : "empty");
  return {
    ...data,
    attach: undefined,
    submit: state === "typed" ? data.submit : { ...action(t("chat.addAttachment")), emptyAction: true },
    sticker: { ...action(t("phone.stickers.open")), keyboard: state === "stickers" },
    quoteText: state === "quote" ? t("previewSamples.phone.first") : "",
    quoteLabel: t("phone.quoteMessage"),
    cancelQuote: state === "quote" ? action(t("common.cancel")) : undefined,
    Icon: PhonePresentationIcon,
  };
}

export function usePanelItems(): PhonePanelItemPresentationData[] {
  const { t } = useTranslation();
  const tiles = [
    ["image", "image"],
    ["camera", "camera"],
    ["voice", "mic"],
    ["words", "type"],
  ] as const;
  return tiles.map(([id, icon]) => {
    const label = t(`previewSamples.panel.${id}`);
    return { sticker: false, size: 64, icon, label, open: action(label), Icon: PhonePresentationIcon };
  });
}

const STICKER = 72;

function usePanelData(kind: PhonePanelPresentationData["kind"]): PhonePanelPresentationData {
  const { t } = useTranslation();
  const tiles = usePanelItems();
  const sticker = { sticker: true, size: STICKER, label: "", icon: "", Icon: PresentationIcon };
  const pictures = [portraits.cat, portraits.rabbit, portraits.crane, portraits.mira].map((picture) => ({
    ...sticker,
    image: <Image source={picture} style={{ width: STICKER, height: STICKER, borderRadius: 10 }} />,
    open: action(t("phone.stickers.send")),
  }));
  const stickers = [{ ...sticker, icon: "plus", open: action(t("phone.stickers.manage")) }, ...pictures];
  const content =
    kind === "stickers" ? (
      <View style={{ flexDirection: "row", flexWrap: "wrap", paddingHorizontal: 20, paddingVertical: 12 }}>
        {stickers.map((data, index) => (
          <View key={index} style={{ width: "25%", aspectRatio: 1, alignItems: "center", justifyContent: "center" }}>
            <Presentation name="PhonePanelItem" data={data} />
          </View>
        ))}
      </View>
    ) : (
      <View style={{ flexDirection: "row", paddingHorizontal: 8 }}>
        {tiles.map((data) => (
          <View key={data.label} style={{ width: "25%", alignItems: "center" }}>
            <Presentation name="PhonePanelItem" data={data} />
          </View>
        ))}
      </View>
    );
  return { kind, content, pagination: kind === "stickers" ? [] : [true, false], pageLabel: "" };
}

/** The panel as high as the phone makes it. */
export function SamplePanel({ kind }: Pick<PhonePanelPresentationData, "kind">) {
  const panel = usePanelData(kind);
  return (
    <View style={kind === "stickers" && { height: phoneStickerPanelHeight }}>
      <Presentation name="PhonePanel" data={panel} />
    </View>
  );
}

/** The phone's conversation with its panel open. */
export function PhoneConversationPage({ stickers }: { stickers?: boolean }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const layout = useChatLayout();
  const header = useConversationHeaderData();
  const composer = usePhoneComposerData(stickers ? "stickers" : "empty");
  const messages = useSamplePhoneMessages();
  return (
    <PhonePageFrame header={<Presentation name="PhoneConversationHeader" data={header} />}>
      <View style={[styles.content, scrolledToEnd.area, layout.messageArea]}>
        <View style={[{ gap: 14, padding: 16 }, scrolledToEnd.content, layout.listContent]}>
          <Presentation
            name="Notice"
            data={{ kind: "date", text: t("previewSamples.date"), fill: colors.soft, hasBackground: false }}
          />
          {messages
            .map((message, index) => <PhoneRow key={index} message={message} isSending={index === 0} />)
            .reverse()}
        </View>
      </View>
      <View style={layout.composer}>
        <Presentation name="PhoneComposer" data={composer} />
      </View>
      <SamplePanel kind={stickers ? "stickers" : "actions"} />
    </PhonePageFrame>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, overflow: "hidden" },
  iconBox: { width: 44, height: 44, alignItems: "center", justifyContent: "center" },
});
