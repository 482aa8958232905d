import { useRouter } from "expo-router";
import { useCallback, useState } from "react";
import { create } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { systemClock } from "@/platform/clock";
import { useAppNavigation } from "@/session/appNavigation";
import { useAvailableBeings, useAvailableChats } from "@/session/available";
import { useAccessToken } from "@/session/state";
import { useAppStore } from "@/session/store";

/** Whose drawer is open. It stays as it is when one page of the chat takes the other's place. */
const useOpenDrawer = create<{ userId: string | null }>()(() => ({ userId: null }));
function setHistoryOpen(open: boolean): void {
  if (open) useOpenDrawer.setState({ userId: useAppStore.getState().userId });
  // What was chosen in the drawer may lead to the other page: that one takes it over open, and it slides away there.
  else systemClock.requestFrame(() => useOpenDrawer.setState({ userId: null }));
}

/** What both pages of the chat know of the session, and what they give to the frame around them alike. */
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
