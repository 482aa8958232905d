/*
 * Gathers session data, available beings and chats, navigation and the open state of two panels
 * into one object for a chat page. Its chrome part holds the props for the surrounding frame and
 * shares the same state, so the page and the frame agree on whether the attachment menu is open.
 */
import { useRouter, type Href } from "expo-router";
import { useMemo, useState } from "react";
import { useShallow } from "zustand/react/shallow";
import { useAppNavigation } from "@/core/navigation/appNavigation";
import { useAvailableBeings, useAvailableChats } from "@/core/session/available";
import { useAppStore } from "@/core/session/store";

/** What both pages of the chat know of the session, and what they give to the frame around them alike. */
export function useChatPage() {
  // The selector makes a new object each time; the shallow comparison keeps that from causing a
  // render unless one of the four fields changed.
  const { me, ...session } = useAppStore(
    useShallow(({ userId, me, activeBeingId, accessToken }) => ({ userId, me, activeBeingId, accessToken })),
  );
  const chats = useAvailableChats();
  const beings = useAvailableBeings();
  const { startNewChat, selectChat } = useAppNavigation();
  const router = useRouter();
  const [historyOpen, setHistoryOpen] = useState(false);
  const [attachmentMenuOpen, setAttachmentMenuOpen] = useState(false);
  const minorMode = me?.minorModeEnabled ?? false;

  // Empty strings fall through as well as missing values: with no preferred name the label is the
  // email, then the phone. A blank time zone becomes UTC. In minor mode the chat list is emptied.
  return {
    ...session,
    accessToken: session.accessToken ?? "",
    me,
    minorMode,
    beings,
    userLabel: me?.preferredName || me?.email || me?.phone || "",
    timeZone: me?.timeZone.trim() || "UTC",
    attachmentMenuOpen,
    setAttachmentMenuOpen,
    openPersonalization: useMemo(() => () => router.push("/settings/personalization" as Href), [router]),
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
