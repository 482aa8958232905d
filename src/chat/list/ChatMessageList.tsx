/*
 * Draws a chat's messages in a viewport, with the streaming reply as a row that has no message.
 * ChatMessageList builds the rows and splits its props: the reply's changing text goes through a
 * context, the rest to a memoized Conversation. Conversation keeps which message shows its actions
 * and which is being edited, and gives each row one shared surroundings object. That object holds
 * handlers of fixed identity which read the latest props from a ref, so rows can skip rendering
 * without calling outdated functions.
 */
import { useRouter, type Href } from "expo-router";
import { memo, useCallback, useImperativeHandle, useLayoutEffect, useMemo, useRef, useState, type Ref } from "react";
import { useTranslation } from "@/core/i18n";
import type { ChatPosition } from "@/core/storage/chatResume";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { ChatMessageEditModal, messageListContentStyle } from "@/messages";
import { Presentation, useChatLayout } from "@/presentation/seam";
import type { ChatRow } from "../rows/chatRows";
import type { SessionStreamViewModel, StreamIdentity } from "../session/useSessionStreamViewModel";
import { MessageViewport } from "../viewport";
import { CanonicalChatRow, type ChatRowSurroundings } from "./CanonicalChatRow";
import { ChatNotice } from "./ChatNotice";
import { findLandmarks, isHistorical, isStored, messageOptions } from "./messageOptions";
import {
  StreamingReplyContext,
  StreamingReplyRow,
  type ShownAssistant,
  type StreamingReply,
} from "./StreamingReplyRow";
import { useChatRows } from "./useChatRows";
import { useChatViewport } from "./useChatViewport";

/** What the list does for the screen around it. */
export type ChatMessageActions = {
  previousUserMessage: () => void;
  followLatest: () => void;
  editMessage: (messageId: string) => void;
};

type ConversationProps = ShownAssistant &
  Pick<
    SessionStreamViewModel,
    "messages" | "hasOlderMessages" | "loadOlderMessages" | "updateMessage" | "deleteMessage" | "regenerateMessage"
  > & {
    /** The chat's id. */
    threadKey: string;
    initialMessagesReady: boolean;
    canModifyMessages: boolean;
    /** Whether the user may change messages that others have followed. */
    allowHistoricalMessageEditing: boolean;
    /** How the signed-in user is called; empty when signed out. */
    activeUserId: string;
    accessToken: string;
    activeUserTimeZone: string;
    chatBubbleSkin: string;
    restorePosition?: ChatPosition;
    onPositionChange: (position: ChatPosition) => void;
    messageActionsRef?: Ref<ChatMessageActions>;
    onUserAvatarPress: () => void;
    /** Takes a message that isn't on the server back into the composer. */
    onEditSendingMessage: (message: ChatMessage) => void;
  };

export type ChatMessageListProps = ConversationProps & StreamingReply & { streamIdentity: StreamIdentity };

/** The conversation of one chat. While a reply streams in, only its own row is drawn again. */
export function ChatMessageList(props: ChatMessageListProps) {
  // Fields taken out here don't reach Conversation as props. One that changes with every word must
  // be listed, or the memo would fail on each word. The typing flag stays in, as it only marks the
  // start and end of a reply.
  const {
    typingText,
    typingThinking,
    typingThinkingDurationMS,
    typingReasoningEnabled,
    typingRecallCount,
    typingMemoryLevel,
    retrying,
    retryAttempt,
    retryMaxAttempts,
    streamIdentity,
    ...conversation
  } = props;
  const rows = useChatRows({ messages: props.messages, active: props.typing, ...streamIdentity });
  // The props object is new on each render, so readers of the context follow every change, even
  // when React skips the memoized Conversation between them.
  return (
    <StreamingReplyContext value={props}>
      <Conversation {...conversation} rows={rows} />
    </StreamingReplyContext>
  );
}

const itemKey = ({ key }: ChatRow) => key;
/**
 * A row without a message has no id, so its key stands in.
 */
const itemId = ({ key, message }: ChatRow) => message?.id ?? key;

const Conversation = memo(function Conversation(props: ConversationProps & { rows: ChatRow[]; typing: boolean }) {
  const { rows, messages, threadKey, hasOlderMessages, canModifyMessages, allowHistoricalMessageEditing } = props;
  const { t } = useTranslation();
  const layout = useChatLayout();
  const viewport = useChatViewport(props);
  const [actionMessageId, setActionMessageId] = useState("");
  const [editedId, setEditedId] = useState("");
  // Looked up anew on each render, so the modal shows the current message and goes away if the
  // message leaves the list.
  const edited = messages.find(({ id }) => id === editedId);
  const landmarks = useMemo(() => findLandmarks(messages, hasOlderMessages), [messages, hasOlderMessages]);

  // A stored message opens the modal by its id; one that isn't stored is handed to the owner
  // instead.
  const edit = (message: ChatMessage) =>
    isStored(message) ? setEditedId(message.id) : props.onEditSendingMessage(message);
  // Without a dependency list the handle is renewed on every render, so editMessage searches the
  // current messages and obeys the current canModifyMessages. An unknown id, or a time when
  // changes aren't allowed, makes it do nothing.
  useImperativeHandle(props.messageActionsRef, () => ({
    previousUserMessage: viewport.navigatePrevious,
    followLatest: () => viewport.actionsRef.current?.follow(),
    editMessage(messageId) {
      const message = messages.find(({ id }) => id === messageId);
      if (message && canModifyMessages) edit(message);
    },
  }));

  const surroundings = useSurroundings(props, {
    onEdit: edit,
    onToggleActions({ id, delivery_status }) {
      // At most one message shows its actions. With "a" shown, pressing "a" gives the empty id and
      // hides them, while pressing "b" moves them to "b". A message still being sent is ignored.
      if (delivery_status !== "sending") setActionMessageId((shown) => (shown === id ? "" : id));
    },
  });
  // A new function here makes the viewport's rows render again, so the dependencies hold only what
  // a row's content needs. The neighbours come from rows by index and are undefined at either end.
  const renderItem = useCallback(
    ({ item: { message }, index }: { item: ChatRow; index: number }) => {
      if (!message) return <StreamingReplyRow {...surroundings} />;
      // The status is checked here as well as in the toggle, because a message whose actions are
      // already open may go back to sending.
      const actionsVisible = message.id === actionMessageId && message.delivery_status !== "sending";
      return (
        <CanonicalChatRow
          message={message}
          previous={rows[index - 1]?.message}
          next={rows[index + 1]?.message}
          {...messageOptions(message, landmarks, allowHistoricalMessageEditing)}
          actionsVisible={actionsVisible}
          // Shown with the actions only: the other rows needn't follow every start and end of a reply.
          mutationsDisabled={actionsVisible && !canModifyMessages}
          surroundings={surroundings}
        />
      );
    },
    [rows, landmarks, allowHistoricalMessageEditing, canModifyMessages, actionMessageId, surroundings],
  );

  // A restored anchor position starts with 10 rows, any other opening with 31. The modal is keyed
  // by message id, so editing another message mounts a fresh one instead of keeping the former's
  // state.
  return (
    <>
      <MessageViewport
        scopeKey={threadKey}
        data={rows}
        itemKey={itemKey}
        itemId={itemId}
        actionsRef={viewport.actionsRef}
        initialIntent={viewport.initialIntent}
        initialReady={props.initialMessagesReady}
        waitForInitialPosition
        initialNumToRender={props.restorePosition?.kind === "anchor" ? 10 : 31}
        history={{ hasOlder: hasOlderMessages, loadOlder: props.loadOlderMessages }}
        onPosition={viewport.onPosition}
        contentContainerStyle={[messageListContentStyle, layout.listContent]}
        ListHeaderComponent={hasOlderMessages ? <ChatNotice kind="history" text={t("chat.olderMessages")} /> : null}
        ListEmptyComponent={
          <ChatNotice kind="empty" text={t(props.activeUserId ? "chat.emptyConversation" : "chat.signInToChat")} />
        }
        renderItem={renderItem}
        renderReturnToLatest={(onPress) => (
          <Presentation name="ReturnToLatest" data={{ follow: { label: t("chat.returnToLatest"), onPress } }} />
        )}
      />
      {edited && (
        <ChatMessageEditModal
          key={edited.id}
          item={edited}
          visible
          isHistorical={isHistorical(edited, landmarks)}
          mutationsDisabled={!canModifyMessages}
          onClose={() => setEditedId("")}
          onSubmitted={() => setActionMessageId("")}
          onUpdateMessage={props.updateMessage}
        />
      )}
    </>
  );
});

/**
 * The two handlers that Conversation supplies itself, since they work on its own state; the others
 * come from the props.
 */
type OwnHandlers = Pick<ChatRowSurroundings, "onEdit" | "onToggleActions">;

/** Its handlers never change, whatever they do by now: a row isn't drawn again for them. */
function useSurroundings(props: ConversationProps, own: OwnHandlers): ChatRowSurroundings {
  const { assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol } = props;
  const { accessToken, activeUserTimeZone, chatBubbleSkin } = props;
  const router = useRouter();
  // Spread order matters: a handler in own replaces a prop of the same name.
  const latest = useRef({ ...props, ...own });
  // Runs after every commit, before the user can press anything in the new rows. Handlers look
  // into the ref only when called, so they find the props of the last committed render.
  useLayoutEffect(() => {
    latest.current = { ...props, ...own };
  });
  const handlers = useMemo(
    () => ({
      onAssistantPress() {
        // Read at the press, so the handler needn't be rebuilt when the chat's being changes.
        const beingId = latest.current.assistantBeingId;
        router.push({ pathname: "/beings/[beingId]", params: { beingId } } as unknown as Href);
      },
      onUserAvatarPress: () => latest.current.onUserAvatarPress(),
      onToggleActions: (message: ChatMessage) => latest.current.onToggleActions(message),
      onEdit: (message: ChatMessage) => latest.current.onEdit(message),
      onEditSendingMessage: (message: ChatMessage) => latest.current.onEditSendingMessage(message),
      onDeleteMessage: (id: string) => void latest.current.deleteMessage(id),
      onRegenerateMessage: (id: string) => void latest.current.regenerateMessage(id),
    }),
    [router],
  );
  // A new object, and with it a redraw of the rows, comes only when a listed value changes. A
  // value added to the object must be added to the list too, or rows would keep its old state.
  return useMemo(
    () => ({
      ...handlers,
      assistantLabel,
      assistantBeingId,
      assistantAvatarRef,
      assistantAvatarSymbol,
      accessToken,
      activeUserTimeZone,
      chatBubbleSkin,
    }),
    [
      handlers,
      assistantLabel,
      assistantBeingId,
      assistantAvatarRef,
      assistantAvatarSymbol,
      accessToken,
      activeUserTimeZone,
      chatBubbleSkin,
    ],
  );
}
