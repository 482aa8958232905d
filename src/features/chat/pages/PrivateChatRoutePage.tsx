import { createContext, memo, useCallback, useContext, useEffect, useRef, useState } from "react";
import { memoryLevelOf } from "@/conversation/header/memoryLevels";
import { useBubbleSkin } from "@/conversation/messages";
import { LegacyFillBanner, useLegacyChatFill } from "@/conversation/messages/legacyFill";
import { useTranslation } from "@/core/i18n";
import { queueChatResumeSnapshot } from "@/data/chatResume";
import { chatDraftKey } from "@/data/drafts/draftKeys";
import { refreshLocalChatsProjection, type ChatSummary } from "@/data/projections/chats";
import { useAvailableChatsProjection } from "@/session/available";
import { useAppStore } from "@/session/store";
import { ChatChrome } from "../chrome/ChatChrome";
import { usePrivateChatController } from "../exchange/useSessionStreamViewModel";
import type { ChatMessageActions } from "../list/ChatMessageList";
import { ChatView, type ChatViewProps } from "../view/ChatView";
import { ChatRouteLoadingState, EmptyStateCard, SignInNeeded } from "./RouteStates";
import { useChatPage } from "./useChatPage";
import { useMissingChat } from "./useMissingChat";

/** The open chat. */
export function PrivateChatRoutePage() {
  const { t } = useTranslation();
  const authPhase = useAppStore((state) => state.authPhase);
  const openChatId = useAppStore(({ activeBeingId, activeChatId }) => activeBeingId && activeChatId);
  const { chats, status } = useAvailableChatsProjection();
  const chat = chats.find(({ chatId }) => chatId === openChatId);
  const isSignedIn = authPhase === "authenticated" || authPhase === "offline_with_ticket";
  useMissingChat(isSignedIn && status === "ready" && !chat);

  if (authPhase === "logged_out") return <SignInNeeded />;
  if (chat) return <PrivateChat chat={chat} />;
  if (status !== "error") return <ChatRouteLoadingState />;
  return (
    <EmptyStateCard
      title={t("chat.conversationLoadFailedTitle")}
      description={t("chat.conversationLoadFailedDescription")}
      actionLabel={t("common.retry")}
      onAction={() => void refreshLocalChatsProjection()}
    />
  );
}

type OpenChat = ReturnType<typeof usePrivateChatController> & { draftKey: string };

/** The open chat changes with every message and reply. They go past the frame, which needn't be drawn anew for them. */
const OpenChatContext = createContext<OpenChat | null>(null);

function PrivateChat({ chat }: { chat: ChatSummary }) {
  const { beingId, chatId } = chat;
  const accessToken = useAppStore((state) => state.accessToken);
  const userId = useAppStore((state) => state.userId);
  const draftKey = chatDraftKey(userId, chatId);
  const openChat = usePrivateChatController({
    accessToken,
    beingId,
    chatId,
    active: true,
    draftKey,
    newestRequestId: chat.previewClientMessageId,
  });
  return (
    <OpenChatContext value={{ ...openChat, draftKey }}>
      <PrivateChatFrame chat={chat} memoryOffUnavailable={openChat.memoryOffUnavailable} />
    </OpenChatContext>
  );
}

type PrivateChatFrameProps = { chat: ChatSummary; memoryOffUnavailable: boolean };

const PrivateChatFrame = memo(function PrivateChatFrame({ chat, memoryOffUnavailable }: PrivateChatFrameProps) {
  const { beingId, chatId } = chat;
  const { me, userId, userLabel, minorMode, chrome, ...page } = useChatPage();
  const [changingChatId, setChangingChatId] = useState<string>();
  // The user may have opened another chat meanwhile, which needn't wait.
  const memoryLevelChanging = changingChatId === chatId;
  const bubbleSkin = useBubbleSkin(beingId);
  const messageActions = useRef<ChatMessageActions>(null);
  const fill = useLegacyChatFill(chatId, true);

  const rememberPlace = useCallback(() => {
    if (!userId) return;
    const target = { kind: "private", beingId, chatId, position: { kind: "latest" } } as const;
    queueChatResumeSnapshot({ version: 2, userId, target });
  }, [userId, beingId, chatId]);
  useEffect(rememberPlace, [rememberPlace]);

  return (
    <ChatChrome
      {...chrome}
      currentChatId={chatId}
      userLabel={userLabel || userId || ""}
      memoryLevel={memoryLevelOf(chat.memoryLevel)}
      memoryOffUnavailable={memoryOffUnavailable}
      memoryLevelChanging={memoryLevelChanging}
      onMemoryLevelChange={(level) => {
        setChangingChatId(chatId);
        const { updateChatMemoryLevel } = useAppStore.getState();
        const finish = () => setChangingChatId((changing) => (changing === chatId ? undefined : changing));
        void updateChatMemoryLevel(chatId, level).finally(finish);
      }}
      onPreviousUserMessage={() => messageActions.current?.previousUserMessage()}
    >
      <LegacyFillBanner phase={fill.phase} errorMessage={fill.errorMessage} onRetry={() => void fill.retry()} />
      <OpenChatView
        isBlocked={memoryLevelChanging || fill.active}
        activeUserId={userLabel || userId || ""}
        accessToken={page.accessToken}
        activeUserTimeZone={page.timeZone}
        threadKey={chatId}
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
    </ChatChrome>
  );
});

type OpenChatViewProps = Omit<ChatViewProps, keyof OpenChat> & { isBlocked: boolean };

function OpenChatView({ isBlocked, ...view }: OpenChatViewProps) {
  const openChat = useContext(OpenChatContext);
  return openChat && <ChatView {...openChat} {...view} canSend={openChat.canSend && !isBlocked} />;
}
