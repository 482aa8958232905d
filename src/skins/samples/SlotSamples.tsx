/*
 * Maps every presentation slot to a component that draws it with sample data. Simple slots are
 * built from the product kit, and the others pass the result of a data hook to Presentation, using
 * the hooks that the chat and phone pages export. An optional state chooses a variant, and a
 * sample that knows no variants ignores it. The two lists at the end tell the surrounding page how
 * much room a slot wants.
 */
import type { ComponentType } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { Presentation, PresentationIcon, type PresentationSlotName } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import {
  ProductButton,
  ProductHeader,
  ProductOption,
  ProductRow,
  ProductSurface,
  ProductSwitch,
  ProductText,
  ProductTextField,
} from "@/ui/kit";
import { action, ignore, press } from "./actions";
import { useComposerData, useDrawerData, useHeaderData, useMenuData } from "./ChatPage";
import { ChatRow, SampleAttachment, useSampleMessages } from "./ChatRows";
import { portraits, SampleAvatar } from "./people";
import {
  PhoneRow,
  SamplePanel,
  useConversationHeaderData,
  usePanelItems,
  usePhoneComposerData,
  useSamplePhoneMessages,
} from "./PhoneConversation";
import {
  useBannerData,
  useModeSwitchData,
  usePhoneAccountData,
  usePhoneHeaderData,
  usePhoneListData,
  useProfileData,
  useTabBarData,
} from "./PhonePages";

/**
 * One shape for all samples, so a caller can pass the state without knowing whether the slot makes
 * use of it.
 */
type SampleProps = { state?: string };

/**
 * Shows the four variants together, with the default one first; each label is also the
 * accessibility label of its press.
 */
function Buttons() {
  const { t } = useTranslation();
  return (
    <View style={{ gap: 12 }}>
      <ProductButton label={t("common.save")} action={press(t("common.save"))} />
      <ProductButton variant="secondary" label={t("common.cancel")} action={press(t("common.cancel"))} />
      <ProductButton variant="danger" label={t("common.delete")} action={press(t("common.delete"))} />
      <ProductButton variant="ghost" label={t("common.edit")} action={press(t("common.edit"))} />
    </View>
  );
}

/**
 * The last surface is outlined and selected, a look that the three variants above it do not show.
 */
function Surfaces() {
  const { t } = useTranslation();
  return (
    <View style={{ gap: 16 }}>
      {(["card", "soft", "dialog"] as const).map((variant) => (
        <ProductSurface key={variant} variant={variant} padding={18}>
          <ProductText>{t("previewSamples.notificationsDescription")}</ProductText>
        </ProductSurface>
      ))}
      <ProductSurface outlined selected padding={18}>
        <ProductText>{t("previewSamples.saved")}</ProductText>
      </ProductSurface>
    </View>
  );
}

function Options() {
  const { t } = useTranslation();
  // A plain function that returns an element, not a component, so it must not call hooks itself.
  // The id completes the translation key: option("chipOther", "chip") reads
  // previewSamples.wishes.chipOther and stays unselected.
  const option = (id: string, variant: "segment" | "chip" | "card", selected = false) => {
    const label = t(`previewSamples.wishes.${id}`);
    return <ProductOption label={label} variant={variant} selected={selected} action={press(label)} />;
  };
  return (
    <View style={{ gap: 16 }}>
      <View style={{ flexDirection: "row", gap: 4 }}>
        {option("segment", "segment", true)}
        {option("segmentOther", "segment")}
      </View>
      <View style={{ flexDirection: "row", gap: 8 }}>
        {option("chip", "chip", true)}
        {option("chipOther", "chip")}
      </View>
      {option("card", "card", true)}
    </View>
  );
}

/**
 * The press belongs to the whole row, and there is no trailing element as on the settings page.
 */
function Rows() {
  const { t } = useTranslation();
  return (
    <ProductRow
      icon="bell"
      Icon={PresentationIcon}
      title={t("previewSamples.notifications")}
      description={t("previewSamples.notificationsDescription")}
      action={press(t("previewSamples.notifications"))}
    />
  );
}

/**
 * The field gets a value but no change handler, so it stays at the sample name.
 */
function Field() {
  const { t } = useTranslation();
  const value = t("uiStudio.previewUser");
  return <ProductTextField label={t("settings.preferredNameLabel")} hint={t("previewSamples.saved")} value={value} />;
}

function PhoneMessages({ state }: SampleProps) {
  const { t } = useTranslation();
  // Fetched before the early returns although two states do not need it, because the hook has to
  // run on every render whatever the state is.
  const messages = useSamplePhoneMessages();
  // The two special states show one message made on the spot in place of the conversation.
  if (state === "friend-request") {
    const text = t("previewSamples.friendRequest");
    return <PhoneRow message={{ role: "assistant", kind: "friend_request", text }} />;
  }
  if (state === "output-state") {
    return <PhoneRow message={{ role: "assistant", kind: "output_state", text: t("phone.typing") }} />;
  }
  // The index is taken before the order is turned round. Message 0 is therefore the one marked as
  // sending and ends up at the bottom; with three messages the rows read 2, 1, 0 from top to
  // bottom.
  return (
    <View style={{ gap: 14 }}>
      {messages.map((message, index) => <PhoneRow key={index} message={message} isSending={index === 0} />).reverse()}
    </View>
  );
}

/**
 * Each row receives the whole shortened list and its own index, so the two must come from the same
 * array. Streaming and large text apply to both rows alike, and any other state leaves the plain
 * look.
 */
function Messages({ state }: SampleProps) {
  const messages = useSampleMessages().slice(0, 2);
  return (
    <View>
      {messages.map(({ id }, index) => (
        <ChatRow
          key={id}
          messages={messages}
          index={index}
          streaming={state === "streaming"}
          fontSizeLevel={state === "large-text" ? "extraLarge" : undefined}
        />
      ))}
    </View>
  );
}

function Notices() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // Shared by both notices, which then differ only in kind and text.
  const look = { fill: colors.soft, hasBackground: false };
  return (
    <View>
      <Presentation name="Notice" data={{ ...look, kind: "date", text: t("previewSamples.date") }} />
      <Presentation name="Notice" data={{ ...look, kind: "empty", text: t("chat.emptyConversation") }} />
    </View>
  );
}

/**
 * Shows the three ways an avatar is filled: by a portrait, by the first character of a label, and
 * by the brand fallback.
 */
function Avatars() {
  return (
    <View style={{ flexDirection: "row", alignItems: "center", gap: 16 }}>
      <SampleAvatar portrait={portraits.mira} size={72} />
      <SampleAvatar label={useTranslation().t("uiStudio.previewUser")} size={56} />
      <SampleAvatar brand size={44} />
    </View>
  );
}

/**
 * The hook sits inside the data expression, which is allowed because it runs exactly once on each
 * render.
 */
function Return() {
  return <Presentation name="ReturnToLatest" data={{ follow: action(useTranslation().t("chat.returnToLatest")) }} />;
}

/** Each slot as it stands on the pages of the app. */
export const slotSamples: Record<PresentationSlotName, ComponentType<SampleProps>> = {
  // The arrow functions here are components, not factories: several call hooks in their bodies, so
  // they have to be rendered as elements, as SlotPage does with Sample.
  NavigationBar: () => <ProductHeader title={useTranslation().t("settings.title")} onBack={ignore} />,
  Surface: Surfaces,
  ListRow: Rows,
  Button: Buttons,
  Field,
  Option: Options,
  Switch: () => (
    <ProductSwitch accessibilityLabel={useTranslation().t("previewSamples.sounds")} value onValueChange={ignore} />
  ),
  PhoneConversationHeader: () => <Presentation name="PhoneConversationHeader" data={useConversationHeaderData()} />,
  // "multiline" becomes "typed", "quote" and "stickers" pass through unchanged, and everything
  // else, including no state, becomes "empty".
  PhoneComposer: ({ state }) => (
    <Presentation
      name="PhoneComposer"
      data={usePhoneComposerData(
        state === "multiline" ? "typed" : state === "quote" || state === "stickers" ? state : "empty",
      )}
    />
  ),
  PhoneAccount: () => <Presentation name="PhoneAccount" data={usePhoneAccountData()} />,
  PhoneModeSwitch: () => <Presentation name="PhoneModeSwitch" data={useModeSwitchData()} />,
  PhoneList: () => <Presentation name="PhoneList" data={usePhoneListData()} />,
  PhoneMessage: PhoneMessages,
  // Shows the first panel item only. The assertion relies on usePanelItems returning at least one.
  PhonePanelItem: () => <Presentation name="PhonePanelItem" data={usePanelItems()[0]!} />,
  PhonePanel: ({ state }) => <SamplePanel kind={state === "stickers" ? "stickers" : "actions"} />,
  // Without an account element the sample shows the entries alone, as the account has a slot of
  // its own.
  PhoneProfile: () => <Presentation name="PhoneProfile" data={useProfileData(null)} />,
  PhoneHeader: () => <Presentation name="PhoneHeader" data={usePhoneHeaderData()} />,
  PhoneTabBar: () => <Presentation name="PhoneTabBar" data={useTabBarData("chat")} />,
  // Draws the banner slot directly, whereas the contact list page puts the same data into
  // MessageBannerOverlay.
  MessageBanner: () => <Presentation name="MessageBanner" data={useBannerData()} />,
  // The hook takes a yes or no, so the state is reduced to whether long names are wanted.
  Header: ({ state }) => <Presentation name="Header" data={useHeaderData(state === "long-names")} />,
  // Differs from the phone composer in its states: "streaming" is known here, while "quote" falls
  // back to "empty".
  Composer: ({ state }) => (
    <Presentation
      name="Composer"
      data={useComposerData(state === "multiline" ? "typed" : state === "streaming" ? "streaming" : "empty")}
    />
  ),
  Message: Messages,
  Drawer: () => <Presentation name="Drawer" data={useDrawerData()} />,
  Background: () => <Presentation name="Background" data={{}} />,
  ReturnToLatest: Return,
  Notice: Notices,
  Avatar: Avatars,
  Menu: () => <Presentation name="Menu" data={useMenuData()} />,
  Attachment: () => <SampleAttachment name={useTranslation().t("previewSamples.attachmentName")} size={48_000} />,
};

/** Slots that reach from edge to edge, or fill the page. */
export const wideSlots: PresentationSlotName[] = [
  "NavigationBar",
  "PhoneConversationHeader",
  "PhoneComposer",
  "PhoneList",
  "PhonePanel",
  "PhoneProfile",
  "PhoneHeader",
  "PhoneTabBar",
  "Header",
  "Composer",
];
/**
 * SlotPage gives these slots the flexible page style and no margin, so they need no entry in
 * wideSlots.
 */
export const tallSlots: PresentationSlotName[] = ["Background", "Drawer"];
