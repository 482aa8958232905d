/*
 * Draws the chat page's frame with either an open chat or a being's home inside. ChatPage reads
 * the session data through useChatPage and hands it to whichever child it draws. The memory level
 * comes from the open chat if there is one, else from local state, which goes into createChat with
 * the first message. The chat's controller runs in OpenChat, so what the frame needs from it
 * travels up: a ref for jumping to the previous user message, and a callback for the flag that
 * memory can't be turned off.
 */
import { useCallback, useEffect, useRef, useState, type ReactNode, type RefObject } from "react";
import { memoryLevelOf, type MemoryLevel } from "@/conversation/header/memoryLevels";
import { useBubbleSkin } from "@/conversation/messages";
import { LegacyFillBanner, useLegacyChatFill } from "@/conversation/messages/legacyFill";
import { useTranslation } from "@/core/i18n";
import { queueChatResumeSnapshot } from "@/data/chatResume";
import { chatDraftKey, homeDraftKey } from "@/data/drafts/draftKeys";
import { useLocalChatsProjection, type ChatSummary } from "@/data/projections/chats";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { useAppStore } from "@/session/store";
import { ChatChrome } from "../chrome/ChatChrome";
import { usePrivateChatController } from "../exchange/useSessionStreamViewModel";
import { ChatHome } from "../home/ChatHome";
import type { ChatMessageActions } from "../list/ChatMessageList";
import { ChatView } from "../view/ChatView";
import { BeingNeeded } from "./RouteStates";
import { useChatPage } from "./useChatPage";

type Page = ReturnType<typeof useChatPage>;

/** A chat, or a being's home. Both use the same frame, which stays mounted when the first message opens a chat. */
export function ChatPage({ chat }: { chat?: ChatSummary }) {
  const { t } = useTranslation();
  const page = useChatPage();
  const { userLabel, userId } = page;
  const messageActions = useRef<ChatMessageActions>(null);
  // Keeps its last value when the open chat goes away, which is why the frame gets it only
  // together with a chat.
  const [memoryOffUnavailable, setMemoryOffUnavailable] = useState(false);
  const next = useNextChatsMemory(page.activeBeingId);
  const current = useChatsMemory(chat);
  // Both hooks run on each render, because hooks can't be called conditionally. The level of an
  // open chat wins over the one chosen for the next chat.
  const memory = current ?? next;
  return (
    <ChatChrome
      {...page.chrome}
      currentChatId={chat?.chatId ?? null}
      userLabel={userLabel || (chat ? userId : t("chat.defaultUserName")) || ""}
      memoryLevel={memory.level}
      memoryOffUnavailable={chat && memoryOffUnavailable}
      memoryLevelChanging={memory.isChanging}
      onMemoryLevelChange={memory.change}
      onPreviousUserMessage={chat && (() => messageActions.current?.previousUserMessage())}
    >
      {chat ? (
        <OpenChat
          chat={chat}
          page={page}
          isMemoryChanging={memory.isChanging}
          messageActions={messageActions}
          onMemoryOffUnavailable={setMemoryOffUnavailable}
        />
      ) : (
        <BeingHome page={page} memoryLevel={next.level} />
      )}
    </ChatChrome>
  );
}

/**
 * One shape for both sources, so the frame needn't know whether a change is stored with a chat or
 * only kept here for the next one.
 */
interface Memory {
  level: MemoryLevel;
  isChanging: boolean;
  change(level: MemoryLevel): void;
}

/** The memory strength of the next chat. The choice is dropped when the user switches to another being. */
function useNextChatsMemory(beingId: string | null): Memory {
  const none = { beingId, level: "off" as MemoryLevel };
  const [next, setNext] = useState(none);
  // Setting state while rendering makes React render again before it draws the children, so none
  // of them sees the previous being's level. The second pass finds equal ids, which ends the loop.
  // A level chosen for being A is back to "off" once B is shown, and returning to A doesn't
  // restore it.
  if (next.beingId !== beingId) setNext(none);
  return { level: next.level, isChanging: false, change: (level) => setNext({ beingId, level }) };
}

function useChatsMemory(chat: ChatSummary | undefined): Memory | undefined {
  const [changingChatId, setChangingChatId] = useState<string>();
  // Makes ChatPage fall back to the next chat's level.
  if (!chat) return undefined;
  const { chatId } = chat;
  return {
    level: memoryLevelOf(chat.memoryLevel),
    // The user may have opened another chat meanwhile, which needn't wait.
    isChanging: changingChatId === chatId,
    change(level) {
      setChangingChatId(chatId);
      // Clears the mark only if it still belongs to this chat. If a change starts in chat A and
      // then one in chat B, the end of A's leaves B marked as changing.
      const finish = () => setChangingChatId((changing) => (changing === chatId ? undefined : changing));
      // With finally, a failed update clears the mark too. Otherwise the chat would stay unable to
      // send.
      void useAppStore.getState().updateChatMemoryLevel(chatId, level).finally(finish);
    },
  };
}

type OpenChatProps = {
  chat: ChatSummary;
  page: Page;
  isMemoryChanging: boolean;
  messageActions: RefObject<ChatMessageActions | null>;
  onMemoryOffUnavailable: (isUnavailable: boolean) => void;
};

/** A component of its own, because it is redrawn with every message and reply, and the frame around it needn't be. */
function OpenChat({ chat, page, isMemoryChanging, messageActions, onMemoryOffUnavailable }: OpenChatProps): ReactNode {
  const { beingId, chatId } = chat;
  const { me, userId, minorMode } = page;
  const draftKey = chatDraftKey(userId, chatId);
  const openChat = usePrivateChatController({
    accessToken: useAppStore((state) => state.accessToken),
    beingId,
    chatId,
    active: true,
    draftKey,
    newestRequestId: chat.previewClientMessageId,
  });
  const { memoryOffUnavailable } = openChat;
  // Passed up in an effect, because a component may not set its parent's state while rendering.
  // The parent gives its state setter, whose identity is constant, so this runs on mount and when
  // the flag changes.
  useEffect(() => onMemoryOffUnavailable(memoryOffUnavailable), [memoryOffUnavailable, onMemoryOffUnavailable]);
  const bubbleSkin = useBubbleSkin(beingId);
  const fill = useLegacyChatFill(chatId, true);

  // Saves this chat as the place to resume, always at its latest message. The identity changes
  // only with the user, being or chat, so the effect below saves on opening and switching, and
  // ChatView gets the same function for changes of position.
  const rememberPlace = useCallback(() => {
    if (!userId) return;
    const target = { kind: "private", beingId, chatId, position: { kind: "latest" } } as const;
    queueChatResumeSnapshot({ version: 2, userId, target });
  }, [userId, beingId, chatId]);
  useEffect(rememberPlace, [rememberPlace]);

  // Sending is held back while the memory level is changing or the legacy fill is active, even if
  // the controller would allow it. Minor mode turns off attachments and the editing of historical
  // messages, whatever the user's own setting says.
  return (
    <>
      <LegacyFillBanner phase={fill.phase} errorMessage={fill.errorMessage} onRetry={() => void fill.retry()} />
      <ChatView
        {...openChat}
        canSend={openChat.canSend && !isMemoryChanging && !fill.active}
        draftKey={draftKey}
        activeUserId={page.userLabel || userId || ""}
        accessToken={page.accessToken}
        activeUserTimeZone={page.timeZone}
        threadKey={chatId}
        lacksMessages={fill.active}
        chatTitle={chat.title}
        beingId={beingId}
        beingName={chat.beingName}
        beingAvatarRef={chat.avatarRef}
        beingAvatarSymbol={chat.avatarSymbol}
        allowHistoricalMessageEditing={!minorMode && (me?.allowHistoricalMessageEditing ?? false)}
        chatBubbleSkin={bubbleSkin}
        attachmentsEnabled={!minorMode}
        attachmentMenuOpen={page.attachmentMenuOpen}
        onAttachmentMenuOpenChange={page.setAttachmentMenuOpen}
        onPositionChange={rememberPlace}
        messageActionsRef={messageActions}
        onUserAvatarPress={page.openPersonalization}
      />
    </>
  );
}

function BeingHome({ page, memoryLevel }: { page: Page; memoryLevel: MemoryLevel }) {
  const { me, userId, activeBeingId, beings, minorMode } = page;
  const creating = useAppStore((state) => state.creatingChat);
  const firstMessage = useCompanionRealtimeStore((state) => state.pendingNewChatMessage);

  // Takes the selected being, else the one marked as current, else the first. An empty list gives
  // undefined, and the id becomes "".
  const being =
    beings.find(({ beingId }) => beingId === activeBeingId) ?? beings.find(({ isCurrent }) => isCurrent) ?? beings[0];
  const beingId = being?.beingId ?? "";
  const bubbleSkin = useBubbleSkin(beingId);
  const areBeingsKnown = useLocalChatsProjection(({ status }) => status === "ready");
  // False while a fallback being is shown, so only a being that is really selected is saved as the
  // place to resume.
  const isActiveHome = beingId !== "" && beingId === activeBeingId;
  useEffect(() => {
    if (userId && isActiveHome) queueChatResumeSnapshot({ version: 2, userId, target: { kind: "home", beingId } });
  }, [userId, isActiveHome, beingId]);

  // An empty list counts only once the local chats are ready. Before that, and in minor mode, the
  // home is drawn with an empty id and canStart false.
  if (!being && areBeingsKnown && !minorMode) return <BeingNeeded />;
  // The key remounts the home for another being, so its local state isn't carried over. A pending
  // first message goes only to the home of the being it is addressed to. In minor mode a chat
  // starts with memory "off", whatever level was chosen.
  return (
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
  );
}
