import { memo, useCallback, useImperativeHandle, useMemo, useState, type Ref } from "react";
import { ChatMessageEditModal, messageListContentStyle } from "@/conversation/messages";
import type { ChatRow } from "@/conversation/rows/chatRows";
import type { KeepsakeSelection } from "@/conversation/sharing";
import { MessageViewport } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import type { ChatPosition } from "@/data/chatResume";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { Presentation, useChatLayout } from "@/slots/seam";
import { guardLastTouch } from "@/ui/touch/TouchGuard";
import type { SessionStreamViewModel } from "../exchange/useSessionStreamViewModel";
import { CanonicalChatRow, ChatSelectionContext } from "./CanonicalChatRow";
import { ChatNotice } from "./ChatNotice";
import { canBeKept, findLandmarks, isHistorical, isStored, messageOptions } from "./messageOptions";
import { StreamingReplyRow, type ShownBeing } from "./StreamingReplyRow";
import { useChatRows } from "./useChatRows";
import { useChatViewport } from "./useChatViewport";
import { useRowSurroundings } from "./useRowSurroundings";

/** What the list does for the screen around it. */
export type ChatMessageActions = {
  previousUserMessage: () => void;
  followLatest: () => void;
  editMessage: (messageId: string) => void;
};

export type ChatMessageListProps = ShownBeing &
  Pick<
    SessionStreamViewModel,
    | "messages"
    | "hasOlderMessages"
    | "loadOlderMessages"
    | "updateMessage"
    | "deleteMessage"
    | "regenerateMessage"
    | "replyReplacementInFlight"
    | "typing"
    | "streamIdentity"
  > & {
    /** The chat's id. */
    threadKey: string;
    initialMessagesReady: boolean;
    /**
     * The chat's messages haven't been imported from the earlier website yet, so an empty list doesn't mean an empty
     * chat.
     */
    lacksMessages?: boolean;
    canModifyMessages: boolean;
    /** Whether the user may also edit messages that are followed by later ones. */
    allowHistoricalMessageEditing: boolean;
    /** How the signed-in user is called; empty when signed out. */
    activeUserId: string;
    activeUserTimeZone: string;
    chatBubbleSkin: string;
    restorePosition?: ChatPosition;
    onPositionChange: (position: ChatPosition) => void;
    messageActionsRef?: Ref<ChatMessageActions>;
    onUserAvatarPress: () => void;
    /** The messages chosen to be shared or kept. */
    selection: KeepsakeSelection;
    /** Called when the user starts to edit a message. */
    onEditStart: () => void;
    /** Returns a message that the server doesn't have to the composer. */
    onEditSendingMessage: (message: ChatMessage) => void;
  };

const itemKey = ({ key }: ChatRow) => key;
const itemId = ({ key, message }: ChatRow) => message?.id ?? key;

/** The conversation of one chat. */
export const ChatMessageList = memo(function ChatMessageList(props: ChatMessageListProps) {
  const { messages, threadKey, hasOlderMessages, canModifyMessages, allowHistoricalMessageEditing } = props;
  const { selection, typing, streamIdentity } = props;
  const rows = useChatRows({ messages, active: typing, ...streamIdentity });
  const { t } = useTranslation();
  const layout = useChatLayout();
  const viewport = useChatViewport({ ...props, rows });
  const [actionMessageId, setActionMessageId] = useState("");
  const [edit, setEdit] = useState<{ message: ChatMessage; submitted?: string }>();
  // Closes the edit when the new text is stored, even if the server's answer got lost. In any other case the sheet
  // keeps the user's text. While a reply is regenerated, the list shows the new text before the server has it, so it
  // proves nothing.
  const isEditStored =
    !props.replyReplacementInFlight &&
    edit?.submitted !== undefined &&
    edit.submitted !== edit.message.text &&
    messages.some(({ id, text }) => id === edit.message.id && text === edit.submitted);
  const edited = isEditStored ? undefined : edit?.message;
  const landmarks = useMemo(() => findLandmarks(messages, hasOlderMessages), [messages, hasOlderMessages]);

  const beginEdit = (message: ChatMessage) => {
    props.onEditStart();
    if (isStored(message)) setEdit({ message });
    else props.onEditSendingMessage(message);
  };
  useImperativeHandle(props.messageActionsRef, () => ({
    previousUserMessage: viewport.navigatePrevious,
    followLatest: () => viewport.actionsRef.current?.follow(),
    editMessage(messageId) {
      const message = messages.find(({ id }) => id === messageId);
      if (message && canModifyMessages) beginEdit(message);
    },
  }));

  const surroundings = useRowSurroundings({
    ...props,
    onEdit: beginEdit,
    onKeepsake(id) {
      guardLastTouch();
      selection.begin(id);
    },
    onToggleActions({ id, delivery_status }) {
      if (delivery_status === "sending") return;
      // At the end of the chat, the actions push the message up, so they can come to lie under the finger.
      guardLastTouch();
      setActionMessageId((shown) => (shown === id ? "" : id));
    },
  });
  const { requestId } = streamIdentity;
  const isChoosing = selection.active;
  const renderItem = useCallback(
    ({ item: { message }, index }: { item: ChatRow; index: number }) => {
      if (!message) return <StreamingReplyRow {...surroundings} chatId={threadKey} requestId={requestId} />;
      const actionsVisible = message.id === actionMessageId && message.delivery_status !== "sending" && !isChoosing;
      return (
        <CanonicalChatRow
          message={message}
          previous={rows[index - 1]?.message}
          next={rows[index + 1]?.message}
          {...messageOptions(message, landmarks, allowHistoricalMessageEditing)}
          actionsVisible={actionsVisible}
          // Only used with the actions. For other rows it stays false, so that they aren't redrawn when a reply starts
          // or ends.
          mutationsDisabled={actionsVisible && !canModifyMessages}
          canKeep={canBeKept(message)}
          surroundings={surroundings}
        />
      );
    },
    [
      rows,
      threadKey,
      requestId,
      landmarks,
      allowHistoricalMessageEditing,
      canModifyMessages,
      actionMessageId,
      surroundings,
      isChoosing,
    ],
  );

  return (
    <ChatSelectionContext value={selection}>
      <MessageViewport
        scopeKey={threadKey}
        data={rows}
        itemKey={itemKey}
        itemId={itemId}
        actionsRef={viewport.actionsRef}
        initialIntent={viewport.initialIntent}
        initialReady={props.initialMessagesReady}
        // A single message doesn't need positioning.
        waitForInitialPosition={messages.length > 1}
        history={{ hasOlder: hasOlderMessages, loadOlder: props.loadOlderMessages }}
        onPosition={viewport.onPosition}
        contentContainerStyle={[messageListContentStyle, layout.listContent]}
        ListHeaderComponent={hasOlderMessages ? <ChatNotice kind="history" text={t("chat.olderMessages")} /> : null}
        ListEmptyComponent={
          props.lacksMessages ? null : (
            <ChatNotice kind="empty" text={t(props.activeUserId ? "chat.emptyConversation" : "chat.signInToChat")} />
          )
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
          onClose={() => setEdit(undefined)}
          onSubmitted={() => setActionMessageId("")}
          onUpdateMessage={(id, text, role, historical) => {
            setEdit({ message: edited, submitted: text });
            return props.updateMessage(id, text, role, historical);
          }}
        />
      )}
    </ChatSelectionContext>
  );
});
