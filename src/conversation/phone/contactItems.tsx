import { useRouter } from "expo-router";
import { useMemo } from "react";
import { useTranslation, type Translate } from "@/core/i18n";
import type { SocialMessage } from "@/core/rpc/gen/companion/v1/social_pb";
import { useNotificationCounts } from "@/data/realtime/notificationCounts";
import { useSocialInbox } from "@/data/social/records";
import { useTimeZone } from "@/session/useTimeZone";
import type { PhoneListItem } from "@/slots/seam";
import { SocialAvatar } from "@/ui/media/SocialImages";
import { socialName } from "@/ui/media/socialName";
import { clockFormat, clockLocale } from "./clockTime";
import { countBadge } from "./countBadge";
import { messageLine, socialContent } from "./messageKinds";

/** A message in one line. */
export const socialPreview = (message: SocialMessage, t: Translate): string =>
  message.deleted ? t("social.deletedMessage") : messageLine(socialContent(message, t), t);

/** The people among the phone's contacts, and how many ask to become friends. */
export function useSocialContactItems(): { requests: number; items: PhoneListItem[] } {
  const { t } = useTranslation();
  const router = useRouter();
  const requests = useNotificationCounts((state) => state.counts.friend_requests ?? 0);
  const { conversations, latest, unread } = useSocialInbox();
  const timeZone = useTimeZone();
  const items = useMemo(() => {
    const clock = clockFormat(clockLocale(), timeZone);
    return conversations.map(({ id, peer }): PhoneListItem => {
      const message = latest.get(id);
      const name = socialName(peer, t);
      const openProfile = () => router.navigate({ pathname: "/phone/profile", params: { id: peer?.id } });
      return {
        id: `social:${id}`,
        name,
        preview: message ? socialPreview(message, t) : t("phone.startChat"),
        assistant: false,
        time: message ? clock(Number(message.createdAt)) : "",
        unread: countBadge(unread.get(id) ?? 0),
        avatar: <SocialAvatar actor={peer} size={44} onPress={openProfile} />,
        open: {
          label: name,
          onPress: () => router.navigate({ pathname: "/phone/social-chat", params: { id } }),
        },
      };
    });
  }, [conversations, latest, unread, timeZone, router, t]);
  return { requests, items };
}
