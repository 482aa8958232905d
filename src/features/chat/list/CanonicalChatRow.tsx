/*
 * Draws one message of the list as a bubble, with a date notice above it when the grouping asks
 * for one and a "not sent" line below it when delivery has failed. What differs between messages
 * comes in as separate props and what the rows share as one `surroundings` object, so the memo
 * helps only while that object keeps its identity. The bubble sits in a frame that reads the
 * selection from context. The list must therefore provide that context, or the bubble isn't drawn
 * at all.
 */
import { useRouter } from "expo-router";
import { createContext, memo, useContext, type ReactNode } from "react";
import {
  ChatMessageBubble,
  formatMessageDate,
  messageGrouping,
  messageSpacing,
  useChatFontSize,
} from "@/conversation/messages";
import { KeepsakeSelectionRow, type KeepsakeSelection } from "@/conversation/sharing";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { Text } from "@/ui/kit";
import { ChatNotice } from "./ChatNotice";
import type { ShownBeing } from "./StreamingReplyRow";

/**
 * The messages chosen to be shared or kept. A context, so that choosing a message redraws only the rows' frames and not
 * their content.
 */
export const ChatSelectionContext = createContext<KeepsakeSelection | undefined>(undefined);

/** What all rows of a chat have in common. */
export type ChatRowSurroundings = ShownBeing & {
  activeUserTimeZone: string;
  chatBubbleSkin: string;
  onUserAvatarPress: () => void;
  onToggleActions: (message: ChatMessage) => void;
  onEdit: (message: ChatMessage) => void;
  /**
   * Passed on to the bubble only while the message's delivery status is "sending".
   */
  onEditSendingMessage: (message: ChatMessage) => void;
  onDeleteMessage: (id: string) => void;
  onRegenerateMessage: (id: string) => void;
  /** Starts choosing messages with this one. */
  onKeepsake: (id: string) => void;
};

type CanonicalChatRowProps = {
  message: ChatMessage;
  /** The messages drawn directly above and below. */
  previous?: ChatMessage;
  /**
   * Undefined for the last row, and also when the reply being streamed is next, because that row
   * has no message.
   */
  next?: ChatMessage;
  canEdit: boolean;
  canDelete: boolean;
  showRegenerate: boolean;
  /**
   * Also decides whether the bubble shows its time.
   */
  actionsVisible: boolean;
  mutationsDisabled: boolean;
  /**
   * If false, the bubble gets no `onKeepsake` and the frame is told that the message isn't
   * eligible.
   */
  canKeep: boolean;
  surroundings: ChatRowSurroundings;
};

/** One message of a chat, with the date above the first one of a day. Redrawn only when its own props change. */
export const CanonicalChatRow = memo(function CanonicalChatRow(props: CanonicalChatRowProps): ReactNode {
  // `options` is whatever isn't taken out here, and it is spread into the bubble. A prop added to
  // the row reaches the bubble too unless it is named in this line.
  const { message, previous, next, surroundings, canKeep, ...options } = props;
  const { activeUserTimeZone: timeZone, ...shared } = surroundings;
  const { t } = useTranslation();
  const { level } = useChatFontSize();
  const router = useRouter();
  const locale = currentLocale();
  // Both neighbours go into the grouping, so a row has to be drawn again when the message above or
  // below it changes, even if its own message stays the same.
  const { showDate, showAvatar, spacing } = messageGrouping(message, previous, next, timeZone, locale);
  const isSending = message.delivery_status === "sending";
  const hasFailed = message.delivery_status === "failed";
  // A failed message gets only a small margin, because the line below it belongs to it and brings
  // the larger margin to the next message.
  const room = hasFailed ? "mb-1" : messageSpacing[spacing];
  return (
    <>
      {showDate && <ChatNotice kind="date" text={formatMessageDate(message.created_at, timeZone, locale)} />}
      <ChoosableMessage message={message} eligible={canKeep} className={room}>
        <ChatMessageBubble
          {...options}
          uiEditable
          item={message}
          spacing=""
          assistantLabel={shared.assistantLabel}
          assistantAvatarRef={shared.assistantAvatarRef}
          assistantAvatarSymbol={shared.assistantAvatarSymbol}
          showAvatar={showAvatar}
          showTime={options.actionsVisible}
          timeZone={timeZone}
          fontSizeLevel={level}
          bubbleSkin={shared.chatBubbleSkin}
          onUserAvatarPress={shared.onUserAvatarPress}
          onAssistantAvatarPress={() =>
            router.navigate({ pathname: "/beings/[beingId]", params: { beingId: message.being_id } })
          }
          onEdit={() => shared.onEdit(message)}
          onEditSending={isSending ? () => shared.onEditSendingMessage(message) : undefined}
          onToggleActions={() => shared.onToggleActions(message)}
          onDeleteMessage={shared.onDeleteMessage}
          onRegenerateMessage={shared.onRegenerateMessage}
          onKeepsake={canKeep ? () => shared.onKeepsake(message.id) : undefined}
        />
      </ChoosableMessage>
      {hasFailed && (
        <Text className="mb-6 text-right font-geist text-[11px] leading-4 text-ostrel-danger">
          {t("chat.recovery.notSent")}
        </Text>
      )}
    </>
  );
});

type ChoosableMessageProps = { message: ChatMessage; eligible: boolean; className: string; children: ReactNode };

/**
 * The context is read here and not in the row. When the selection changes, this frame is drawn
 * again, but `children` is still the element that the row made earlier, so React skips the bubble.
 */
function ChoosableMessage({ message, ...row }: ChoosableMessageProps) {
  const selection = useContext(ChatSelectionContext);
  return selection && <KeepsakeSelectionRow selection={selection} id={message.id} text={message.text} {...row} />;
}
