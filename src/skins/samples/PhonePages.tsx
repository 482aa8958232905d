/*
 * Builds the sample contact list and personal page of the phone from translated texts, fixed
 * portraits and handlers that do nothing. Hooks make the data objects, one for each presentation
 * slot, and the two page components hand them to Presentation inside a PhonePageFrame. The hooks
 * are exported apart from the pages, so a slot shown alone can carry the same data as the slot on
 * its page. Some values, such as the unread badges, are written by hand in two places and have to
 * agree.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { PhonePageFrame } from "@/conversation/phone/PhonePageFrame";
import { useTranslation } from "@/core/i18n";
import {
  PhonePresentationIcon,
  Presentation,
  PresentationIcon,
  type MessageBannerPresentationData,
  type PhoneAccountPresentationData,
  type PhoneListPresentationData,
  type PhoneProfilePresentationData,
  type PhoneTabBarPresentationData,
} from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { MessageBannerOverlay } from "@/ui/feedback/MessagePreviewBanner";
import { ProductButton, ProductRow, ProductSurface } from "@/ui/kit";
import { action, ignore, press } from "./actions";
import { portraits, SampleAvatar } from "./people";

export function usePhoneListData(): PhoneListPresentationData {
  const { t } = useTranslation();
  // Defaults come first and more is spread last, so an entry states only what differs: crane turns
  // "09:41" into "08:12", while mira keeps the default time. An id without a portrait, such as
  // friend, gets an undefined portrait, and the avatar then has only the first character of the
  // name to show. Since more is typed as object, the compiler does not check its keys.
  const contact = (id: string, name: string, preview: string, more: object) => ({
    id,
    name,
    preview,
    time: "09:41",
    unread: "",
    avatar: <SampleAvatar portrait={portraits[id as keyof typeof portraits]} label={name} size={44} />,
    open: action(name),
    ...more,
  });
  // The count is a translated text and is not derived from items, so adding or removing a contact
  // means looking at that text too.
  return {
    title: t("previewSamples.contactsTitle"),
    count: t("previewSamples.contactsCount"),
    items: [
      contact("mira", t("uiStudio.previewName"), t("previewSamples.banner"), { pinned: true, unread: "2" }),
      contact("rabbit", t("previewSamples.contacts.rabbit"), t("previewSamples.contacts.rabbitSays"), { unread: "1" }),
      contact("crane", t("previewSamples.contacts.crane"), t("previewSamples.contacts.craneSays"), {
        time: "08:12",
        muted: true,
        muteLabel: "",
      }),
      contact("friend", t("previewSamples.contacts.oldFriend"), t("previewSamples.contacts.oldFriendSays"), {
        time: "07:30",
      }),
      contact("ostrel", "Ostrel", t("previewSamples.contacts.ostrelSays"), {
        time: "",
        assistant: true,
        avatar: <SampleAvatar brand size={44} />,
      }),
    ],
  };
}

/**
 * The plus icon is a plain view without a press handler; its box of 44 by 44 leaves 11 points on
 * each side of the 22 point icon.
 */
export function usePhoneHeaderData() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return {
    title: t("previewSamples.tabs.chat"),
    accessory: (
      <View style={styles.iconBox}>
        <PhonePresentationIcon name="plus" size={22} color={colors.secondary} />
      </View>
    ),
  };
}

/**
 * Only "chat" and "me" are accepted because those are the tabs that have a sample page here; plaza
 * is drawn but is never the active one.
 */
export function useTabBarData(active: "chat" | "me"): PhoneTabBarPresentationData {
  const { t } = useTranslation();
  // The badge "3" is the sum of the unread counts in usePhoneListData, 2 for mira and 1 for
  // rabbit. Nothing computes it, so the numbers have to change together.
  const tabs = [
    { id: "chat", label: t("previewSamples.tabs.chat"), icon: "message-square", badge: "3" },
    { id: "plaza", label: t("previewSamples.plaza"), icon: "grid", badge: "" },
    { id: "me", label: t("previewSamples.tabs.me"), icon: "user", badge: "" },
  ];
  // The ids differ from each other, so exactly one tab is active: with "me", chat and plaza get
  // false.
  return {
    items: tabs.map((tab) => ({ ...tab, active: tab.id === active, onPress: ignore })),
    Icon: PhonePresentationIcon,
  };
}

/**
 * Name, preview and portrait are those of the mira entry in usePhoneListData, so the banner
 * announces the message that the list shows as unread.
 */
export function useBannerData(): MessageBannerPresentationData {
  const { t } = useTranslation();
  return {
    name: t("uiStudio.previewName"),
    label: t("previewSamples.notifications"),
    preview: t("previewSamples.banner"),
    avatar: <SampleAvatar portrait={portraits.mira} size={44} />,
    open: action(t("uiStudio.previewName")),
    dismiss: action(t("common.close")),
    Icon: PresentationIcon,
  };
}

/** The contacts, with the banner of a message that comes in while they are open. */
export function PhoneListPage({ withBanner }: { withBanner?: boolean }) {
  // The banner data is built even when no banner is wanted, because hooks must run in the same
  // order on every render; withBanner decides only whether the overlay is created.
  const header = usePhoneHeaderData();
  const list = usePhoneListData();
  const tabs = useTabBarData("chat");
  const banner = useBannerData();
  return (
    <PhonePageFrame
      header={<Presentation name="PhoneHeader" data={header} />}
      tabs={<Presentation name="PhoneTabBar" data={tabs} />}
      overlay={withBanner && <MessageBannerOverlay data={banner} animate={false} />}
    >
      <View style={styles.content}>
        <Presentation name="PhoneList" data={list} />
      </View>
    </PhonePageFrame>
  );
}

/**
 * Leaves out the variant, so the account slot can be shown alone with this data while AccountCard
 * adds "plain" to it.
 */
export function usePhoneAccountData(): PhoneAccountPresentationData {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return {
    name: t("uiStudio.previewUser"),
    identifier: t("previewSamples.account"),
    avatar: <SampleAvatar portrait={portraits.cat} size={48} />,
    badge: "",
    badgeColors: colors.betaPartner,
    open: action(t("uiStudio.previewUser")),
    Icon: PhonePresentationIcon,
  };
}

/**
 * The label is the same text that useProfileData uses for its switchMode action, so the drawn
 * switch and the action carry one wording.
 */
export function useModeSwitchData() {
  const { t } = useTranslation();
  return { label: t("phone.switchToChat"), actionLabel: t("phone.switch"), Icon: PresentationIcon };
}

/**
 * Takes the account as a finished element and passes it through untouched; null is allowed and
 * gives a profile without a card.
 */
export function useProfileData(account: ReactNode): PhoneProfilePresentationData {
  const { t } = useTranslation();
  const modeSwitch = useModeSwitchData();
  // The const assertion keeps each pair a tuple of literal strings, so id and icon stay known
  // names when they are taken apart below, not just any string.
  const groups = [
    {
      name: t("previewSamples.groups.together"),
      items: [
        ["inbox", "mail"],
        ["keepsakes", "heart"],
      ],
    },
    {
      name: t("previewSamples.groups.app"),
      items: [
        ["skins", "layout"],
        ["privacy", "shield"],
      ],
    },
  ] as const;
  // Flattens the groups into one list in which each entry carries its group name and its place in
  // the group. The two groups of two give four items: inbox and skins are first, keepsakes and
  // privacy are last. A group with a single entry would have both flags true.
  return {
    account,
    items: groups.flatMap(({ name, items }) =>
      items.map(([id, icon], index) => ({
        id,
        icon,
        label: t(`previewSamples.${id}`),
        group: name,
        first: index === 0,
        last: index === items.length - 1,
        badge: id === "inbox" ? "2" : "",
        onPress: ignore,
      })),
    ),
    switchMode: action(t("phone.switchToChat")),
    switchModeContent: <Presentation name="PhoneModeSwitch" data={modeSwitch} />,
    Icon: PhonePresentationIcon,
  };
}

/** The card above the entries: the account, its balance and the day's check-in. */
function AccountCard() {
  // Hooks can be called here because the card is rendered as a component of its own, wherever the
  // profile slot places the account element.
  const { t } = useTranslation();
  const account = usePhoneAccountData();
  const { colors } = useTheme();
  // The variant stands after the spread so that it wins over one that the account data might bring
  // along. The balance is a fixed text and does not follow the number format of the language.
  return (
    <ProductSurface style={{ gap: 4, paddingHorizontal: 16, paddingVertical: 12 }}>
      <Presentation name="PhoneAccount" data={{ ...account, variant: "plain" }} />
      <View style={{ height: 1, backgroundColor: colors.border }} />
      <ProductRow
        compact
        icon="zap"
        Icon={PresentationIcon}
        title={t("previewSamples.wallet")}
        value="1,280"
        action={press(t("previewSamples.wallet"))}
      />
      <ProductButton compact label={t("previewSamples.checkIn")} action={press(t("previewSamples.checkIn"))} />
    </ProductSurface>
  );
}

/**
 * Creates the card here and lets useProfileData carry it into the slot data, so the page itself
 * never places it. The header gets a title only, without the plus icon of the contact list.
 */
export function PhoneMePage() {
  const { t } = useTranslation();
  const tabs = useTabBarData("me");
  const profile = useProfileData(<AccountCard />);
  return (
    <PhonePageFrame
      header={<Presentation name="PhoneHeader" data={{ title: t("previewSamples.tabs.me") }} />}
      tabs={<Presentation name="PhoneTabBar" data={tabs} />}
    >
      <View style={styles.content}>
        <Presentation name="PhoneProfile" data={profile} />
      </View>
    </PhonePageFrame>
  );
}

/**
 * Hidden overflow cuts content that is taller than the space between header and tabs, so it cannot
 * be drawn over them.
 */
const styles = StyleSheet.create({
  content: { flex: 1, overflow: "hidden" },
  iconBox: { width: 44, height: 44, alignItems: "center", justifyContent: "center" },
});
