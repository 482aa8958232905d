import { useRouter } from "expo-router";
import { useCallback, useState } from "react";
import { create } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { systemClock } from "@/platform/clock";
import { useAppNavigation } from "@/session/appNavigation";
import { useAvailableBeings, useAvailableChats } from "@/session/available";
import { useAccessToken } from "@/session/state";
import { useAppStore } from "@/session/store";

/**
 * The user whose drawer is open. Shared by both chat pages, so that the drawer stays open when one page replaces the
 * other.
 */
const useOpenDrawer = create<{ userId: string | null }>()(() => ({ userId: null }));
function setHistoryOpen(open: boolean): void {
  if (open) useOpenDrawer.setState({ userId: useAppStore.getState().userId });
  // Choosing a chat in the drawer may open the other page. The drawer closes one frame later, so that it slides out
  // there.
  else systemClock.requestFrame(() => useOpenDrawer.setState({ userId: null }));
}

/** The session data and the frame's props that both chat pages need. */
export function useChatPage() {
  const { me, ...session } = useAppStore(
    useShallow(({ userId, me, activeBeingId }) => ({ userId, me, activeBeingId })),
  );
  const chats = useAvailableChats();
  const beings = useAvailableBeings();
  const { startNewChat, selectChat } = useAppNavigation();
  const router = useRouter();
  const historyOpen = useOpenDrawer(({ userId }) => userId !== null && userId === session.userId);
  const [attachmentMenuOpen, setAttachmentMenuOpen] = useState(false);
  const minorMode = me?.minorModeEnabled ?? false;

  return {
    ...session,
    accessToken: useAccessToken(),
    me,
    minorMode,
    beings,
    userLabel: me?.preferredName || me?.email || me?.phone || "",
    timeZone: me?.timeZone.trim() || "UTC",
    attachmentMenuOpen,
    setAttachmentMenuOpen,
    openPersonalization: useCallback(() => router.navigate("/settings/personalization"), [router]),
    chrome: {
      beings,
      chats: minorMode ? [] : chats,
      currentBeingId: session.activeBeingId,
      historyOpen,
      onHistoryOpenChange: setHistoryOpen,
      onSelectBeing: startNewChat,
      onNewChat: startNewChat,
      onSelectChat: selectChat,
      minorMode,
      attachmentMenuOpen,
      onAttachmentMenuDismiss: () => setAttachmentMenuOpen(false),
    },
  };
}
