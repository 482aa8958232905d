import { useRouter } from "expo-router";
import { useDeferredValue, useEffect } from "react";
import { Pressable, View } from "react-native";
import { plainText } from "@/conversation/messages/markdown/plainText";
import { clockFormat, clockLocale } from "@/conversation/phone/clockTime";
import { useSocialContactItems } from "@/conversation/phone/contactItems";
import { countBadge } from "@/conversation/phone/countBadge";
import { PhoneBeingAvatar } from "@/conversation/phone/PhoneBeingAvatar";
import { PhoneChrome } from "@/conversation/phone/PhoneChrome";
import { useBeingNotificationCounts } from "@/conversation/unread/notificationCounts";
import { usePhoneChatPreferences } from "@/conversation/unread/preferences";
import { isAssistant, useCanEditAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { BeingIdentity } from "@/data/projections/chats";
import { useLatestPhoneMessages } from "@/data/projections/phoneMessage";
import { systemClock } from "@/platform/clock";
import { useTimeZone } from "@/session/useTimeZone";
import { Presentation, PresentationIcon, PresentationScope, type PhoneListItem } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BeingWelcomeArt } from "@/ui/brand/BeingWelcomeArt";
import { PrimaryButton, ProductText, ScrollArea } from "@/ui/kit";
import { usePhoneModeBeings } from "../usePhoneModeBeings";
import { previewOf } from "./contactPreview";

const AVATAR_SIZE = 44;
/** After this time the list is drawn and the user is reading it. */
const AT_REST_MS = 1000;

/** Everyone whom the user can write to on the phone. */
export const PhoneContactsPage = () => (
  <PresentationScope pageKind="phone-list">
    <PhoneContactsContent />
  </PresentationScope>
);

function PhoneContactsContent() {
  const { t } = useTranslation();
  const router = useRouter();
  const ofBeings = useBeingContacts();
  const showsSocial = useClientSettings(({ values }) => values.contact.showSocialEntry);
  const social = useSocialContactItems();
  const people = showsSocial ? social.items : [];
  const items = [...ofBeings, ...people];
  const beings = usePhoneModeBeings();
  const hasOwnBeing = beings.some((being) => !isAssistant(being));
  useReadyParser();
  const addBeing = () => router.navigate({ pathname: "/beings/start", params: { source: "phone" } });
  // Every new message changes this list. Drawing it can wait until the conversation in front of it shows the message.
  const list = useDeferredValue(
    <Presentation
      name="PhoneList"
      data={{
        title: t(people.length > 0 ? "phone.chatTitle" : "phone.myBeings"),
        count: t("phone.beingCount", { count: items.length }),
        items,
      }}
    />,
  );
  return (
    <PhoneChrome
      title={t("phone.chatTitle")}
      right={
        <View className="flex-row items-center pe-2">
          <HeaderButton
            icon="search"
            label={t("phone.search.all")}
            onPress={() => router.navigate("/phone/chat/search")}
          />
          {showsSocial && <FriendsButton requests={social.requests} />}
          {hasOwnBeing && <HeaderButton icon="plus" label={t("being.start.open")} onPress={addBeing} />}
        </View>
      }
    >
      <ScrollArea>
        {list}
        {!hasOwnBeing && <FirstBeing onPress={addBeing} />}
      </ScrollArea>
    </PhoneChrome>
  );
}

/**
 * Loads the Markdown parser while the user reads this list. Otherwise that would delay the first conversation they
 * open.
 */
function useReadyParser(): void {
  useEffect(() => {
    const timer = systemClock.setTimeout(() => requestIdleCallback(() => plainText("**Hello**")), AT_REST_MS);
    return () => systemClock.clearTimeout(timer);
  }, []);
}

function useBeingContacts(): PhoneListItem[] {
  const { t } = useTranslation();
  const router = useRouter();
  const beings = usePhoneModeBeings();
  const latest = useLatestPhoneMessages();
  const unseen = useBeingNotificationCounts();
  const { byBeing } = usePhoneChatPreferences();
  const isPinned = (being: BeingIdentity) => isAssistant(being) || byBeing[being.beingId]?.pinned === true;
  const clock = clockFormat(clockLocale(), useTimeZone());
  const ordered = [...beings.filter(isPinned), ...beings.filter((being) => !isPinned(being))];
  return ordered.map((being) => {
    const { beingId, beingName: name } = being;
    const message = latest?.get(beingId);
    const open = {
      label: name,
      onPress: () => router.navigate({ pathname: "/phone/chat", params: { being_id: beingId } }),
    };
    return {
      id: beingId,
      name,
      open,
      pinned: isPinned(being),
      muted: byBeing[beingId]?.muted ?? false,
      muteLabel: t("phone.menu.mute"),
      assistant: isAssistant(being),
      // Blank until the latest message has loaded, so that the invitation to start a chat doesn't flash up. In the
      // browser, an empty text would have no height, and the names would jump.
      preview: latest ? previewOf(message, t) : "\u00A0",
      time: message?.created_at ? clock(message.created_at) : "",
      unread: countBadge(unseen.get(beingId) ?? 0),
      avatar: <ContactAvatar being={being} onOpen={open.onPress} />,
    };
  });
}

/** Most users can't edit the assistant, so a tap on its avatar opens the conversation, like the rest of the row. */
function ContactAvatar({ being, onOpen }: { being: BeingIdentity; onOpen: () => void }) {
  const canEditAssistant = useCanEditAssistant();
  const avatar = <PhoneBeingAvatar being={being} size={AVATAR_SIZE} />;
  if (!isAssistant(being) || canEditAssistant) return avatar;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={being.beingName}
      onPress={onOpen}
      className="active:opacity-65"
    >
      {avatar}
    </Pressable>
  );
}

function FriendsButton({ requests }: { requests: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const badge = countBadge(requests);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={badge ? `${t("social.friends")}, ${badge}` : t("social.friends")}
      onPress={() => router.navigate("/phone/friends")}
      className="h-11 min-w-11 flex-row items-center justify-center gap-1 rounded-full px-2 active:bg-ostrel-hover"
    >
      <PresentationIcon name="users" size={21} color={colors.ink} />
      {badge !== "" && (
        <View className="h-5 min-w-5 items-center justify-center rounded-full bg-ostrel-accent-solid px-1.5">
          <ProductText role="caption" tone="onAccent" style={{ fontSize: 10, lineHeight: 14 }}>
            {badge}
          </ProductText>
        </View>
      )}
    </Pressable>
  );
}

type HeaderButtonProps = { icon: string; label: string; onPress: () => void };

function HeaderButton({ icon, label, onPress }: HeaderButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      className="size-11 items-center justify-center rounded-full active:bg-ostrel-hover"
    >
      <PresentationIcon name={icon} size={21} color={colors.ink} />
    </Pressable>
  );
}

function FirstBeing({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <View className="items-center gap-2 px-10 py-12">
      <BeingWelcomeArt kind="chat" width={205} />
      <ProductText role="heading" className="mt-4 text-center">
        {t("phone.createFirstBeingTitle")}
      </ProductText>
      <ProductText tone="secondary" className="mb-4 text-center">
        {t("phone.createFirstBeingDescription")}
      </ProductText>
      <PrimaryButton icon="plus-circle" label={t("phone.createFirstBeingAction")} onPress={onPress} />
    </View>
  );
}
