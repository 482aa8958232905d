import { useGlobalSearchParams, usePathname, useRouter } from "expo-router";
import { useEffect } from "react";
import { Keyboard } from "react-native";
import { socialPreview } from "@/conversation/phone/contactItems";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { onSocialMessage } from "@/data/social/sync";
import { appState } from "@/platform/appState";
import { useAppStore } from "@/session/store";
import { MessagePreviewBanner } from "@/ui/feedback/MessagePreviewBanner";
import { SocialAvatar } from "@/ui/media/SocialImages";
import { socialName } from "@/ui/media/socialName";
import { dropBanner, holdBanner, useBannerOf } from "./heldBanner";

const CHAT = "/phone/social-chat";

/**
 * Shows a banner when another person writes, unless that conversation is open. Going to another page removes the
 * banner.
 */
export function SocialMessageNotifications({ enabled }: { enabled: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const isOpenToPeople = useClientSettings(({ values }) => values.contact?.showSocialEntry === true);
  const userId = useAppStore((state) => state.userId);
  const pathname = usePathname();
  const [id] = [useGlobalSearchParams<{ id?: string | string[] }>().id].flat();
  const banner = useBannerOf("person");
  const isOn = enabled && isOpenToPeople && Boolean(userId);
  useEffect(() => {
    dropBanner("person");
    if (!isOn) return;
    const endMessages = onSocialMessage((message, conversation) => {
      const isOnScreen = pathname === CHAT && id === conversation.id;
      if (appState.isActive() && !isOnScreen) holdBanner({ from: "person", message, conversation });
    });
    const endActivity = appState.subscribe((isActive) => !isActive && dropBanner("person"));
    return () => {
      endMessages();
      endActivity();
    };
  }, [isOn, userId, pathname, id]);

  if (!isOn || !banner) return null;
  const { message, conversation } = banner;
  const { peer } = conversation;
  return (
    <MessagePreviewBanner
      key={message.id}
      name={socialName(peer, t)}
      text={socialPreview(message, t)}
      avatar={<SocialAvatar actor={peer} size={44} />}
      onDismiss={() => void dropBanner("person")}
      onOpen={() => {
        // A double tap may call this again before the banner is gone.
        if (!dropBanner("person")) return;
        Keyboard.dismiss();
        // eslint-disable-next-line no-restricted-properties -- the way back leads to the conversation that was open
        router.push({ pathname: CHAT, params: { id: conversation.id } });
      }}
    />
  );
}
