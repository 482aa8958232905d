import { useRouter } from "expo-router";
import { Pressable, View } from "react-native";
import { countBadge } from "@/conversation/phone/countBadge";
import { isAssistant, PhoneBeingAvatar, useCanEditAssistant } from "@/conversation/phone/PhoneBeingAvatar";
import { PhoneChrome } from "@/conversation/phone/PhoneChrome";
import { useBeingNotificationCounts } from "@/conversation/unread/notificationCounts";
import { usePhoneChatPreferences } from "@/conversation/unread/preferences";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { useLatestPhoneMessages } from "@/data/projections/phoneMessage";
import { BeingWelcomeArt } from "@/presentation/brand/BeingWelcomeArt";
import { PrimaryButton, ProductText, ScrollArea } from "@/presentation/kit";
import { Presentation, PresentationIcon, PresentationScope, type PhoneListItem } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";
import { usePhoneModeBeings } from "../usePhoneModeBeings";
import { clockTime, previewOf } from "./contactPreview";

const AVATAR_SIZE = 44;

/** Everyone whom the user can write to on the phone. */
export const PhoneContactsPage = () => (
  <PresentationScope pageKind="phone-list">
    <PhoneContacts />
  </PresentationScope>
);

function PhoneContacts() {
  const { t } = useTranslation();
  const router = useRouter();
  const items = useBeingContacts();
  const beings = usePhoneModeBeings();
  const hasOwnBeing = beings.some((being) => !isAssistant(being));
  const addBeing = () => router.push({ pathname: "/beings/start", params: { source: "phone" } });
  return (
    <PhoneChrome title={t("phone.chatTitle")} right={hasOwnBeing && <AddButton onPress={addBeing} />}>
      <ScrollArea>
        <Presentation
          name="PhoneList"
          data={{ title: t("phone.myBeings"), count: t("phone.beingCount", { count: items.length }), items }}
        />
        {!hasOwnBeing && <FirstBeing onPress={addBeing} />}
      </ScrollArea>
    </PhoneChrome>
  );
}

function useBeingContacts(): PhoneListItem[] {
  const { t } = useTranslation();
  const router = useRouter();
  const beings = usePhoneModeBeings();
  const latest = useLatestPhoneMessages();
  const unseen = useBeingNotificationCounts();
  const { byBeing } = usePhoneChatPreferences();
  const isPinned = (being: BeingIdentity) => isAssistant(being) || byBeing[being.beingId]?.pinned === true;
  const ordered = [...beings.filter(isPinned), ...beings.filter((being) => !isPinned(being))];
  return ordered.map((being) => {
    const { beingId, beingName: name } = being;
    const message = latest.get(beingId);
    const open = {
      label: name,
      onPress: () => router.push({ pathname: "/phone/chat", params: { being_id: beingId } }),
    };
    return {
      id: beingId,
      name,
      open,
      pinned: isPinned(being),
      muted: byBeing[beingId]?.muted ?? false,
      muteLabel: t("phone.menu.mute"),
      assistant: isAssistant(being),
      preview: previewOf(message, t),
      time: clockTime(message?.created_at, currentLocale()),
      unread: countBadge(unseen.get(beingId) ?? 0),
      avatar: <ContactAvatar being={being} onOpen={open.onPress} />,
    };
  });
}

/** The assistant has no page to edit for most users: its picture opens the conversation as the rest of its row does. */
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

function AddButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("being.start.open")}
      onPress={onPress}
      className="size-11 items-center justify-center rounded-full active:bg-ostrel-hover"
    >
      <PresentationIcon name="plus" size={22} color={colors.ink} />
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
