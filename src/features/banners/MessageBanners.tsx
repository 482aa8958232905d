/*
 * Connects incoming messages to the phone banner and mounts the social notifications beside it.
 * The hook supplies both the notification and the handlers, and a second effect reports whether
 * pages are covered.
 */
import { useEffect } from "react";
import { useAppStore } from "@/session/store";
import { usePagesCovered } from "@/ui/sheets";
import { onBeingMessages } from "./beingMessages";
import { coverBanner } from "./heldBanner";
import { PhoneMessageBanner } from "./PhoneMessageBanner";
import { SocialMessageNotifications } from "./SocialMessageNotifications";
import { usePhoneMessageNotifications } from "./usePhoneMessageNotifications";

/** Shows a banner for messages that arrive while the user is elsewhere in the app. */
export function MessageBanners({ enabled }: { enabled: boolean }) {
  const userId = useAppStore((state) => state.userId ?? "");
  const { notification, receiveMessages, dismiss, openConversation } = usePhoneMessageNotifications({
    enabled,
    userId,
  });
  // The arrow returns the result of `onBeingMessages`, so React uses it as the cleanup when
  // `receiveMessages` changes or the component unmounts.
  useEffect(() => onBeingMessages(receiveMessages), [receiveMessages]);
  const isCovered = usePagesCovered();
  useEffect(() => coverBanner(isCovered), [isCovered]);
  return (
    <>
      <PhoneMessageBanner notification={notification} onOpen={openConversation} onDismiss={dismiss} />
      <SocialMessageNotifications enabled={enabled} />
    </>
  );
}
