import { messageLine } from "@/conversation/phone/messageKinds";
import { useTranslation } from "@/core/i18n";
import { MessagePreviewBanner } from "@/ui/feedback/MessagePreviewBanner";
import { IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import type { PhoneMessageNotification } from "./usePhoneMessageNotifications";

type PhoneMessageBannerProps = {
  notification: PhoneMessageNotification | null;
  onOpen: () => void;
  onDismiss: () => void;
};

/** The banner for a message that a being wrote by itself, on the phone or in a chat. */
export function PhoneMessageBanner({ notification, onOpen, onDismiss }: PhoneMessageBannerProps) {
  const { t } = useTranslation();
  if (!notification) return null;
  const { id, being } = notification;
  return (
    <MessagePreviewBanner
      key={id}
      name={being.beingName}
      text={"kind" in notification ? messageLine(notification, t) : notification.text}
      avatar={<IdentityAvatar being={being} size={44} />}
      onOpen={onOpen}
      onDismiss={onDismiss}
    />
  );
}
