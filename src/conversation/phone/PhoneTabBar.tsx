import { useRouter, type Href } from "expo-router";
import { usePhoneNotificationCount } from "@/conversation/unread/notificationCounts";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { countBadge } from "./countBadge";

export type PhoneTab = "chat" | "plaza" | "me";

const tabs: { id: PhoneTab; label: string; icon: string; href: Href }[] = [
  { id: "chat", label: "phone.chatTab", icon: "message-square", href: "/phone" },
  { id: "plaza", label: "social.plaza", icon: "grid", href: "/phone/plaza" },
  { id: "me", label: "phone.meTab", icon: "user", href: "/phone/me" },
];

/** Switches between the phone's main pages. Going back never returns to an earlier tab. */
export function PhoneTabBar({ activeTab }: { activeTab: PhoneTab }) {
  const { t } = useTranslation();
  const router = useRouter();
  const showsSocial = useClientSettings(({ values }) => values.contact?.showSocialEntry === true);
  const unseen = usePhoneNotificationCount();
  const items = tabs
    .filter(({ id }) => id !== "plaza" || showsSocial)
    .map(({ id, label, icon, href }) => ({
      id,
      icon,
      label: t(label),
      active: id === activeTab,
      badge: id === "chat" ? countBadge(unseen) : "",
      onPress: () => id !== activeTab && router.replace(href),
    }));
  return <Presentation name="PhoneTabBar" data={{ items, Icon: PresentationIcon }} />;
}
