import { memo, useCallback, useImperativeHandle, useMemo, useState, type Ref } from "react";
import { ChatMessageEditModal, messageListContentStyle } from "@/conversation/messages";
import type { ChatRow } from "@/conversation/rows/chatRows";
import type { KeepsakeSelection } from "@/conversation/sharing";
import { MessageViewport } from "@/conversation/viewport";
import { useTranslation } from "@/core/i18n";
import type { ChatPosition } from "@/data/chatResume";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { Presentation, useChatLayout } from "@/slots/seam";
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
    /** Its messages haven't been brought over from the earlier website: that there are none says nothing. */
    lacksMessages?: boolean;
    canModifyMessages: boolean;
    /** Whether the user may change messages that others have followed. */
    allowHistoricalMessageEditing: boolean;
    /** How the signed-in user is called; empty when signed out. */
    activeUserId: string;
    activeUserTimeZone: string;
    chatBubbleSkin: string;
    restorePosition?: ChatPosition;
    onPositionChange: (position: ChatPosition) => void;
    messageActionsRef?: Ref<ChatMessageActions>;
    onUserAvatarPress: () => void;
    /** Of messages to share or keep. */
    selection: KeepsakeSelection;
    /** An edit begins. */
    onEditStart: () => void;
    /** Takes a message that isn't on the server back into the composer. */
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
  // The new text may arrive though the server's answer to it doesn't. Whatever else becomes of the message meanwhile,
  // the user's own words stay in the sheet. While a reply is made anew, the list shows them before the server has them.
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
    onKeepsake: (id) => selection.begin(id),
    onToggleActions({ id, delivery_status }) {
      if (delivery_status !== "sending") setActionMessageId((shown) => (shown === id ? "" : id));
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
          // Shown with the actions only: the other rows needn't follow every start and end of a reply.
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
        // A single message has but one place.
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
