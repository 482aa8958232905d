import { isAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { BeingAvatar } from "@/presentation/kit";
import { MessagePreviewBanner } from "./MessagePreviewBanner";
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
      avatar={
        <BeingAvatar
          beingId={being.beingId}
          name={being.beingName}
          symbol={being.avatarSymbol}
          avatarRef={being.avatarRef}
          fallback={isAssistant(being) ? "brand" : undefined}
          tone="accent"
          size={44}
          shape="circle"
        />
      }
      onOpen={onOpen}
      onDismiss={onDismiss}
    />
  );
}
