import { useEffect, useState } from "react";
import type { MemoryLevel } from "@/conversation/header/memoryLevels";
import { useBubbleSkin } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { queueChatResumeSnapshot } from "@/data/chatResume";
import { homeDraftKey } from "@/data/drafts/draftKeys";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { useAvailableBeings } from "@/session/available";
import { useAppStore } from "@/session/store";
import { ChatChrome } from "../chrome/ChatChrome";
import { ChatHome } from "../home/ChatHome";
import { PrivateChatRoutePage } from "./PrivateChatRoutePage";
import { SignInNeeded } from "./RouteStates";
import { useChatPage } from "./useChatPage";

/** Where the user arrives: the open chat, or else the home of a being, where a new one begins. */
export function ChatListRoutePage() {
  const authPhase = useAppStore((state) => state.authPhase);
  const isChatOpen = useAppStore((state) => Boolean(state.activeChatId));
  useMinorModeBeing();
  if (authPhase === "logged_out") return <SignInNeeded />;
  return isChatOpen ? <PrivateChatRoutePage /> : <BeingHome />;
}

function BeingHome() {
  const { t } = useTranslation();
  const { me, userId, activeBeingId, beings, minorMode, chrome, ...page } = useChatPage();
  const creating = useAppStore((state) => state.creatingChat);
  const firstMessage = useCompanionRealtimeStore((state) => state.pendingNewChatMessage);
  const noMemory = { beingId: activeBeingId, memoryLevel: "off" as MemoryLevel };
  const [nextChat, setNextChat] = useState(noMemory);
  // The choice was made for one being.
  if (nextChat.beingId !== activeBeingId) setNextChat(noMemory);
  const { memoryLevel } = nextChat;

  const being =
    beings.find(({ beingId }) => beingId === activeBeingId) ?? beings.find(({ isCurrent }) => isCurrent) ?? beings[0];
  const beingId = being?.beingId ?? "";
  const bubbleSkin = useBubbleSkin(beingId);
  const isActiveHome = beingId !== "" && beingId === activeBeingId;
  useEffect(() => {
    if (userId && isActiveHome) queueChatResumeSnapshot({ version: 2, userId, target: { kind: "home", beingId } });
  }, [userId, isActiveHome, beingId]);

  return (
    <ChatChrome
      {...chrome}
      currentChatId={null}
      userLabel={page.userLabel || t("chat.defaultUserName")}
      memoryLevel={memoryLevel}
      memoryLevelChanging={false}
      onMemoryLevelChange={(level) => setNextChat({ beingId: activeBeingId, memoryLevel: level })}
    >
      <ChatHome
        key={beingId}
        beingId={beingId}
        draftKey={homeDraftKey(userId, beingId)}
        preferredName={me?.preferredName ?? ""}
        pendingMessage={firstMessage?.being_id === beingId ? firstMessage : null}
        accessToken={page.accessToken}
        activeUserTimeZone={page.timeZone}
        chatBubbleSkin={bubbleSkin}
        onUserAvatarPress={page.openPersonalization}
        canStart={beingId !== "" && !creating}
        creating={creating}
        attachmentsEnabled={!minorMode}
        attachmentMenuOpen={page.attachmentMenuOpen}
        onAttachmentMenuOpenChange={page.setAttachmentMenuOpen}
        onStart={(text, attachments) =>
          useAppStore.getState().createChat(beingId, text, minorMode ? "off" : memoryLevel, attachments)
        }
      />
    </ChatChrome>
  );
}

/** Minor mode has one being of its own. */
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
