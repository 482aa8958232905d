import { useRouter } from "expo-router";
import { useEffect } from "react";
import { isAllowedInMode } from "@/core/minorModeRule";
import { clearChatResumeSnapshot } from "@/data/chatResume";
import { refreshLocalChatsProjection, useLocalChatsProjection } from "@/data/projections/chats";
import { useAppStore } from "@/session/store";

/** Leads back to the chats when the open one has been deleted or isn't allowed any more. */
export function useMissingChat(isMissing: boolean): void {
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
