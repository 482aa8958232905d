import { countBadge } from "@/conversation/phone/countBadge";
import { usePhoneNotificationCount } from "@/conversation/unread/notificationCounts";
import { isAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { memoriesOf } from "@/core/navigation/addresses";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { BeingIdentity } from "@/data/projections/chats";
import { useAppNavigation } from "@/session/appNavigation";
import { SkinStudioNotice } from "@/skins/SkinStudioNotice";
import { useLeaveFor } from "./useLeaveFor";

/** The drawer's entries that lead to other pages, besides chats and account. */
export function useDrawerPlaces(being: BeingIdentity | undefined, onClose: () => void) {
  const { t } = useTranslation();
  const leaveFor = useLeaveFor(onClose);
  const { goTo } = useAppNavigation();
  const unseenOnPhone = usePhoneNotificationCount();
  const hasSkins = useClientSettings(({ values }) => values.contact.skinStudioEntryVisible);
  const hasTheater = useClientSettings(({ values }) => values.theater.showEntry);
  return {
    search: {
      disabled: !being,
      onPress: leaveFor({ pathname: "/chat/search", params: { beingId: being?.beingId } }),
    },
    phoneEntry: {
      accessibilityLabel: t("chat.phoneMode"),
      onPress: () => {
        onClose();
        goTo({ kind: "phone" });
      },
    },
    phoneUnread: countBadge(unseenOnPhone),
    // Without `onPress` the entry isn't drawn: the assistant has no memories of its own.
    memoryEntry: being && !isAssistant(being) ? { onPress: leaveFor(memoriesOf(being.beingId)) } : {},
    theaterEntry: hasTheater ? { accessibilityLabel: t("roleplay.title"), onPress: leaveFor("/theater") } : undefined,
    skinStudio: hasSkins ? { onPress: leaveFor("/skins") } : undefined,
    skinNotice: <SkinStudioNotice />,
    import: { accessibilityLabel: t("import.title"), onPress: leaveFor("/beings/import") },
  };
}
