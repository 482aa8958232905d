import type { ReactNode } from "react";
import { ScrollView } from "react-native";
import {
  ChatMessageBubble,
  messageGrouping,
  messageListContentStyle,
  messageSpacing,
  type ChatMessageBubbleProps,
} from "@/conversation/messages";
import { currentLocale } from "@/core/i18n";
import type { ChatAttachment, ChatMessage } from "@/data/projections/chatMessage";
import { ChatCanvas } from "@/ui/surface";

const nothing = () => {};
const TIME_ZONE = "Asia/Shanghai";

export type SampleMessage = Partial<ChatMessage> & {
  role: ChatMessage["role"];
  text: string;
  row?: Partial<ChatMessageBubbleProps>;
};

export const sampleAttachment = (attachment: Partial<ChatAttachment>): ChatAttachment => ({
  id: "1",
  client_attachment_id: "sample",
  file_name: "notes.pdf",
  mime_type: "application/pdf",
  size: 348_000,
  content_sha256: "",
  ...attachment,
});

type SampleConversationProps = {
  messages: SampleMessage[];
  row?: Partial<ChatMessageBubbleProps>;
  background?: ReactNode;
  children?: ReactNode;
};

/** Messages as a chat draws them, one below the other. */
export function SampleConversation({ messages, row, background, children }: SampleConversationProps) {
  const items = messages.map(({ row: _, ...message }, index) => ({
    id: String(index + 1),
    client_message_id: "",
    being_id: "1",
    chat_id: "1",
    model_display_name: "claude-sonnet-4-5",
    caption_error_code: "",
    caption_request_id: "",
    asr_error_code: "",
    asr_request_id: "",
    thinking: "",
    thinking_duration_ms: 0,
    recall_count: 0,
    memory_level: "medium",
    attachments: [],
    created_at: Date.now() - 3_600_000,
    ...message,
  }));
  return (
    <ChatCanvas background={background}>
      <ScrollView contentContainerStyle={messageListContentStyle}>
        {items.map((item, index) => {
          const grouping = messageGrouping(item, items[index - 1], items[index + 1], TIME_ZONE, currentLocale());
          const actionsVisible = messages[index]?.row?.actionsVisible ?? false;
          return (
            <ChatMessageBubble
              key={item.id}
              item={item}
              uiEditable
              spacing={messageSpacing[grouping.spacing]}
              assistantLabel="Mira"
              assistantAvatarRef=""
              assistantAvatarSymbol="M"
              actionsVisible={actionsVisible}
              showTime={actionsVisible}
              canEdit
              canDelete
              showRegenerate
              mutationsDisabled={false}
              showAvatar={grouping.showAvatar}
              timeZone={TIME_ZONE}
              onAssistantAvatarPress={nothing}
              onUserAvatarPress={nothing}
              onEdit={nothing}
              onKeepsake={nothing}
              onToggleActions={nothing}
              onDeleteMessage={nothing}
              onRegenerateMessage={nothing}
              {...row}
              {...messages[index]?.row}
            />
          );
        })}
        {children}
      </ScrollView>
    </ChatCanvas>
  );
}
