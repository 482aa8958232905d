import { usePathname } from "expo-router";
import { GrowthUpgradeNotice } from "@/features/growth/GrowthUpgradeNotice";
import { MailboxDetailSheet } from "@/features/inbox/MailboxDetailSheet";
import { useKeyboardVisible } from "@/platform/keyboard";
import { useGrowthStore } from "@/session/growth";
import { useMailboxStore } from "@/session/mailbox";
import { useLetterAnnouncement } from "./useLetterAnnouncement";

const CONVERSATION = /^\/(chat\/private|phone\/(chat|social-chat)|theater\/.)/;

/** What the app has to tell by itself: one thing at a time, and never over a conversation or a keyboard. */
export function Notices({ enabled }: { enabled: boolean }) {
  const pathname = usePathname();
  const isTyping = useKeyboardVisible();
  const hasNewLevel = useGrowthStore(({ state }) => Boolean(state?.enrolled && state.level > state.seenUpgradeLevel));
  const isReading = useMailboxStore(
    ({ listVisible, detail, detailLoading }) => listVisible || detailLoading || detail !== null,
  );
  const isFree = enabled && !isTyping && !CONVERSATION.test(pathname);
  const isInInbox = pathname.startsWith("/inbox");
  useLetterAnnouncement(isInInbox ? "inInbox" : isFree && !hasNewLevel ? "free" : "busy");
  return (
    <>
      <GrowthUpgradeNotice enabled={isFree && !isReading} />
      <MailboxDetailSheet />
    </>
  );
}
