import { usePathname } from "expo-router";
import { useState } from "react";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { GrowthUpgradeNotice } from "@/features/growth/GrowthUpgradeNotice";
import { MailboxDetailSheet } from "@/features/inbox/MailboxDetailSheet";
import { SurveyHost } from "@/features/survey/SurveyHost";
import { useKeyboardVisible } from "@/platform/keyboard";
import { useGrowthStore } from "@/session/growth";
import { useMailboxStore } from "@/session/mailbox";
import { NoticeContext, useHasOpenWindow } from "@/ui/sheets";
import { useLetterAnnouncement } from "./useLetterAnnouncement";

const CONVERSATION = /^\/(chat\/private|phone\/(chat|social-chat)|theater\/.)/;

/** What the app has to tell by itself: one thing at a time, and never over a conversation, a keyboard or a window. */
export function Notices({ enabled }: { enabled: boolean }) {
  const pathname = usePathname();
  const isTyping = useKeyboardVisible();
  const hasNewLevel = useGrowthStore(({ state }) => Boolean(state?.enrolled && state.level > state.seenUpgradeLevel));
  const isReading = useMailboxStore(
    ({ listVisible, detail, detailLoading }) => listVisible || detailLoading || detail !== null,
  );
  const [isSurveyShown, setSurveyShown] = useState(false);
  const isConnected = useCompanionRealtimeStore(({ connectionState }) => connectionState === "connected");
  const hasOpenWindow = useHasOpenWindow();
  const isFree = enabled && !isTyping && !hasOpenWindow && !CONVERSATION.test(pathname);
  const isInInbox = pathname.startsWith("/inbox");
  useLetterAnnouncement(isInInbox ? "inInbox" : isFree && !hasNewLevel && !isSurveyShown ? "free" : "busy");
  return (
    <NoticeContext value>
      <GrowthUpgradeNotice enabled={isFree && !isReading && !isSurveyShown} />
      <MailboxDetailSheet />
      <SurveyHost
        ready={enabled}
        connected={isConnected}
        mayInvite={isFree && !isReading && !hasNewLevel}
        onShown={setSurveyShown}
      />
    </NoticeContext>
  );
}
