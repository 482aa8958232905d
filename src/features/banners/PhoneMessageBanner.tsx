import { useTranslation } from "@/core/i18n";
import { MessagePreviewBanner } from "@/ui/feedback/MessagePreviewBanner";
import { IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import type { PhoneMessageNotification } from "./usePhoneMessageNotifications";

type PhoneMessageBannerProps = {
  notification: PhoneMessageNotification | null;
  onOpen: () => void;
  onDismiss: () => void;
};

/** A being has written by itself, on the phone or in a chat. */
export function PhoneMessageBanner({ notification, onOpen, onDismiss }: PhoneMessageBannerProps) {
  const { t } = useTranslation();
  if (!notification) return null;
  const { id, being } = notification;
  const isSticker = "kind" in notification && notification.kind === "sticker_message";
  return (
    <MessagePreviewBanner
      key={id}
      name={being.beingName}
      text={isSticker ? t("phone.stickers.message") : notification.text}
      avatar={<IdentityAvatar being={being} size={44} />}
      onOpen={onOpen}
      onDismiss={onDismiss}
    />
  );
}
