import { useRouter } from "expo-router";
import { useEffect, type ReactElement } from "react";
import { useTranslation } from "@/core/i18n";
import { isAllowedInMode } from "@/core/minorModeRule";
import { clearChatResumeSnapshot } from "@/data/chatResume";
import { refreshLocalChatsProjection, useLocalChatsProjection, type ChatSummary } from "@/data/projections/chats";
import { useAvailableChatsProjection } from "@/session/available";
import { useAppStore } from "@/session/store";
import { useScreenFocused } from "@/slots/seam/screenFocus";
import { ChatRouteLoadingState, EmptyStateCard, SignInNeeded } from "./RouteStates";

/**
 * The open chat, or what the page shows in its place until the chat is available. If the chat doesn't exist, the user
 * is redirected.
 */
export function useOpenChat(isExpected: boolean): { chat?: ChatSummary; inPlace?: ReactElement } {
  const { t } = useTranslation();
  const authPhase = useAppStore((state) => state.authPhase);
  const openChatId = useAppStore(({ activeBeingId, activeChatId }) => activeBeingId && activeChatId);
  const { chats, status } = useAvailableChatsProjection();
  const chat = chats.find(({ chatId }) => chatId === openChatId);
  const isSignedIn = authPhase === "authenticated" || authPhase === "offline_with_ticket";
  // A page behind another one must not navigate: it would take the user away from the page in front.
  const isInFront = useScreenFocused();
  useLeaveMissingChat(isInFront && isExpected && isSignedIn && status === "ready" && !chat);

  if (authPhase === "logged_out") return { inPlace: <SignInNeeded /> };
  if (!isExpected || chat) return { chat };
  if (status !== "error") return { inPlace: <ChatRouteLoadingState /> };
  return {
    inPlace: (
      <EmptyStateCard
        title={t("chat.conversationLoadFailedTitle")}
        description={t("chat.conversationLoadFailedDescription")}
        actionLabel={t("common.retry")}
        onAction={() => void refreshLocalChatsProjection()}
      />
    ),
  };
}

function useLeaveMissingChat(isMissing: boolean): void {
  const router = useRouter();
  const chatId = useAppStore((state) => state.activeChatId);
  useEffect(() => {
    if (!isMissing) return;
    let superseded = false;
    void (async () => {
      // A chat that was just made can be stored already and not be listed yet.
      if (chatId) await refreshLocalChatsProjection();
      if (superseded || (chatId && isOpenable(chatId))) return;
      useAppStore.setState({ activeChatId: null, creatingChat: false, creatingChatRequestId: null });
      clearChatResumeSnapshot().catch(() => undefined);
      router.replace("/chat");
    })();
    return () => {
      superseded = true;
    };
  }, [isMissing, chatId, router]);
}

/** True also when it can't be told: then the page offers to try again. */
function isOpenable(chatId: string): boolean {
  const { chats, status } = useLocalChatsProjection.getState();
  const minorMode = useAppStore.getState().me?.minorModeEnabled ?? false;
  const chat = chats.find((listed) => listed.chatId === chatId);
  return status !== "ready" || (chat !== undefined && isAllowedInMode(chat.beingSourceType, minorMode));
}
