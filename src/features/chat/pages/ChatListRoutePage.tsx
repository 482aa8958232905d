import { useEffect } from "react";
import { useAvailableBeings } from "@/session/available";
import { useAppStore } from "@/session/store";
import { ChatPage } from "./ChatPage";
import { useOpenChat } from "./useOpenChat";

/** The app's first page: the open chat, or else a being's home, where a new chat begins. */
export function ChatListRoutePage() {
  const isChatOpen = useAppStore((state) => Boolean(state.activeChatId));
  useMinorModeBeing();
  const { chat, inPlace } = useOpenChat(isChatOpen);
  return inPlace ?? <ChatPage chat={chat} />;
}

/** Minor mode has its own being: selects it. */
function useMinorModeBeing(): void {
  const minorMode = useAppStore((state) => state.me?.minorModeEnabled ?? false);
  const activeBeingId = useAppStore((state) => state.activeBeingId);
  const beingId = useAvailableBeings().find(({ sourceType }) => sourceType === "minor_mode")?.beingId;
  useEffect(() => {
    if (!minorMode || !beingId || beingId === activeBeingId) return;
    const noChat = { activeChatId: null, creatingChat: false, creatingChatRequestId: null };
    useAppStore.setState({ activeBeingId: beingId, ...noChat });
  }, [minorMode, beingId, activeBeingId]);
}
