import { usePathname } from "expo-router";
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { useHeldBanner } from "@/features/banners/heldBanner";
import { GrowthUpgradeNotice } from "@/features/growth/GrowthUpgradeNotice";
import { MailboxDetailSheet } from "@/features/inbox/MailboxDetailSheet";
import { SurveyHost } from "@/features/survey/SurveyHost";
import { systemClock } from "@/platform/clock";
import { useIsWriting } from "@/platform/keyboard";
import { hasUnseenLevel, useGrowthStore } from "@/session/account/growth";
import { useMailboxStore } from "@/session/account/mailbox";
import { useAppStore } from "@/session/store";
import { PresentationScope } from "@/slots/seam";
import { NoticeContext, useHasOpenWindow } from "@/ui/sheets";
import { useLetterAnnouncement } from "./useLetterAnnouncement";

const CONVERSATION = /^\/(chat\/private|phone\/(chat|social-chat)|theater\/.)/;

function useInConversation(): boolean {
  const pathname = usePathname();
  // A chat that was started on its being's home page stays at that address.
  const hasOpenChat = useAppStore(({ activeChatId, creatingChat }) => Boolean(activeChatId) || creatingChat);
  return CONVERSATION.test(pathname) || (pathname === "/chat" && hasOpenChat);
}

/** A user who has just opened a page is about to do something there: a notice waits this long. */
const CALM_MS = 1_000;

/** Whether the user has stayed on the page for a while, with nothing else going on. */
function useIsCalm(isFree: boolean, pathname: string): boolean {
  const [calmAt, setCalmAt] = useState<string>();
  useEffect(() => {
    if (!isFree) return;
    const timer = systemClock.setTimeout(() => setCalmAt(pathname), CALM_MS);
    return () => {
      systemClock.clearTimeout(timer);
      setCalmAt(undefined);
    };
  }, [isFree, pathname]);
  return isFree && calmAt === pathname;
}

/** The notices that open by themselves: one at a time, and never over a conversation, a keyboard or a window. */
export function Notices({ enabled }: { enabled: boolean }) {
  const pathname = usePathname();
  const isInConversation = useInConversation();
  const isTyping = useIsWriting();
  const hasNewLevel = useGrowthStore(({ state }) => hasUnseenLevel(state));
  const isReading = useMailboxStore(
    ({ listVisible, detail, detailLoading }) => listVisible || detailLoading || detail !== null,
  );
  const [isSurveyShown, setSurveyShown] = useState(false);
  const isConnected = useCompanionRealtimeStore(({ connectionState }) => connectionState === "connected");
  const hasOpenWindow = useHasOpenWindow();
  const hasBanner = useHeldBanner(({ banner }) => banner !== null);
  const mayStay = enabled && !isInConversation;
  const isFree = useIsCalm(mayStay && !isTyping && !hasOpenWindow && !isReading && !hasBanner, pathname);
  const isInInbox = pathname.startsWith("/inbox");
  useLetterAnnouncement(isInInbox ? "inInbox" : isFree && !hasNewLevel && !isSurveyShown ? "free" : "busy");
  return (
    <NoticeContext value>
      <PresentationScope pageKind="product" systemBars={false} style={StyleSheet.absoluteFill} pointerEvents="box-none">
        <GrowthUpgradeNotice mayOpen={isFree && !isSurveyShown} mayStay={mayStay} />
        <MailboxDetailSheet />
        <SurveyHost
          ready={enabled}
          connected={isConnected}
          invitation={{ mayOpen: isFree && !hasNewLevel, mayStay }}
          onShown={setSurveyShown}
        />
      </PresentationScope>
    </NoticeContext>
  );
}
