import { memo, useState, type ReactElement } from "react";
import { View } from "react-native";
import { copyText } from "@/core/feedback/copyText";
import { currentLocale, useTranslation } from "@/core/i18n";
import { modelDisplayName } from "@/core/shared/modelLabels";
import { useHasLasted } from "@/core/shared/useHasLasted";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { PresentationIcon, type MessageActionItem, type MessageRole } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text, UserAvatar } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";
import { useChatSurface } from "@/ui/surface";
import { VoiceClip, voiceClipOf } from "../voice/VoiceClip";
import { ActionButton, ActionRow } from "./ActionRow";
import { AssistantAvatar } from "./AssistantAvatar";
import { ChatMessageAttachments } from "./attachments/ChatMessageAttachments";
import { AssistantGenerationDetails } from "./marks/AssistantGenerationDetails";
import { AssistantRecallBadge } from "./marks/AssistantRecallBadge";
import { MessageSendingStatus, QUIET_SEND_MS } from "./marks/MessageSendingStatus";
import { MessagePresentation, type MessagePresentationProps } from "./MessagePresentation";
import { formatMessageTime } from "./time/messageTime";

export type ChatMessageBubbleProps = Pick<MessagePresentationProps, "fontSizeLevel" | "bubbleSkin"> & {
  item: Omit<ChatMessage, "role"> & { role: ChatMessage["role"] | "system" };
  /** Whether the user's skin may draw the row. */
  uiEditable: boolean;
  /** CSS class for the space below. */
  spacing: string;
  assistantLabel: string;
  assistantAvatarRef: string;
  assistantAvatarSymbol: string;
  /** Stands in place of the being's avatar. */
  assistantAvatar?: ReactElement;
  actionsVisible: boolean;
  canEdit: boolean;
  canDelete: boolean;
  showRegenerate: boolean;
  /** True while the conversation can't be changed: the actions that would do so are shown disabled. */
  mutationsDisabled: boolean;
  showAvatar: boolean;
  showTime: boolean;
  compact?: boolean;
  timeZone: string;
  /** Opens the being's page. Absent if there is none. */
  onAssistantAvatarPress?: () => void;
  onUserAvatarPress: () => void;
  onEdit: () => void;
  /** Starts choosing messages to share or keep. Absent if this message can't be chosen. */
  onKeepsake?: () => void;
  /** Puts the text of a message on its way back into the composer. */
  onEditSending?: () => void;
  onToggleActions: () => void;
  onDeleteMessage: (id: string) => void;
  onRegenerateMessage: (id: string) => void;
};

type SpokenProps = ChatMessageBubbleProps & { item: ChatMessage };

const isSpoken = (props: ChatMessageBubbleProps): props is SpokenProps => props.item.role !== "system";

/** One stored message of a chat, or one on its way. */
export const ChatMessageBubble = memo(function ChatMessageBubble(props: ChatMessageBubbleProps) {
  if (!isSpoken(props)) return <SystemMessage text={props.item.text} spacing={props.spacing} />;
  return props.item.role === "user" ? <UserMessage {...props} /> : <AssistantMessage {...props} />;
});

function SystemMessage({ text, spacing }: { text: string; spacing: string }) {
  const { colors } = useTheme();
  const { fill } = useChatSurface();
  return (
    <View className={`items-center ${spacing}`}>
      <View className="rounded-full px-3 py-1" style={{ backgroundColor: fill(colors.soft) }}>
        <Text className="text-center font-geist text-[11px] leading-4 text-ostrel-muted">{text}</Text>
      </View>
    </View>
  );
}

/** Takes up its space from the start, so that nothing moves when the actions appear. */
function SendingActions({ copy, onRestore }: { copy?: MessageActionItem; onRestore?: () => void }) {
  const { t } = useTranslation();
  const isShown = useHasLasted(QUIET_SEND_MS);
  return (
    <View className="h-7 flex-row items-center self-end" style={!isShown && { opacity: 0, pointerEvents: "none" }}>
      {copy && <ActionButton item={copy} />}
      {onRestore && (
        <ActionButton item={{ id: "restore", icon: "edit-2", label: t("chat.recovery.restore"), onPress: onRestore }} />
      )}
      <MessageSendingStatus />
    </View>
  );
}

function UserMessage(props: SpokenProps) {
  const { item, uiEditable, compact = false, actionsVisible, onKeepsake, onEditSending } = props;
  const { t } = useTranslation();
  const [deleting, setDeleting] = useState(false);
  const actionItems = useActions(props, () => setDeleting(true));
  const time = useTime(props);
  const sending = item.delivery_status === "sending";
  const clip = voiceClipOf(item);
  const copy = actionItems.find(({ id }) => id === "copy");

  return (
    <>
      <MessagePresentation
        {...rowProps(props)}
        locked={deleting}
        selectionActions={clip || sending ? undefined : selectionActions(t("phone.multiSelect"), onKeepsake)}
        bodyAccessory={clip && <VoiceClip message={item} clip={clip} />}
        data={{
          role: "user",
          compact,
          showAvatar: true,
          avatar: (
            <UserAvatar
              size={28}
              hideWhenEmpty
              uiEditable={uiEditable}
              accessibilityLabel={t("userAvatar.openSettings")}
              onPress={props.onUserAvatarPress}
            />
          ),
          identity: null,
          details: null,
          attachments: !clip && item.attachments.length > 0 && (
            <ChatMessageAttachments attachments={item.attachments} uiEditable={uiEditable} />
          ),
          actions: sending ? (
            <SendingActions copy={copy} onRestore={onEditSending} />
          ) : (
            actionsVisible && <ActionRow items={actionItems} role="user" compact={compact} />
          ),
          time: <TimeLine text={time} role="user" />,
          text: item.text,
          onBodyPress: props.onToggleActions,
          ...(uiEditable && {
            actionItems: sending ? undefined : actionsVisible ? actionItems : [],
            timeText: time,
            Icon: PresentationIcon,
          }),
        }}
      />
      {deleting && (
        <ConfirmDialog
          visible
          title={t("message.deleteTitle")}
          message={t("message.deleteDescription")}
          variant="destructive"
          confirmDisabled={props.mutationsDisabled}
          onCancel={() => setDeleting(false)}
          onConfirm={() => {
            setDeleting(false);
            props.onDeleteMessage(item.id);
          }}
        />
      )}
    </>
  );
}

function AssistantMessage(props: SpokenProps) {
  const { item, uiEditable, compact = false, actionsVisible, showAvatar, assistantLabel, fontSizeLevel } = props;
  const { t } = useTranslation();
  const actionItems = useActions(props);
  const time = useTime(props);
  const modelName = actionsVisible && item.model_display_name ? modelDisplayName(item.model_display_name, t) : "";
  const badge = <AssistantRecallBadge count={item.memory_level === "off" ? 0 : item.recall_count} />;

  return (
    <MessagePresentation
      {...rowProps(props)}
      selectionActions={selectionActions(t("phone.multiSelect"), props.onKeepsake)}
      data={{
        role: "assistant",
        compact,
        showAvatar,
        avatar: showAvatar && (
          <AssistantAvatar
            beingId={item.being_id}
            name={assistantLabel}
            symbol={props.assistantAvatarSymbol}
            avatarRef={props.assistantAvatarRef}
            uiEditable={uiEditable}
            picture={props.assistantAvatar}
            onPress={props.onAssistantAvatarPress}
          />
        ),
        identity: showAvatar && (
          <View className="flex-1 flex-row items-center gap-1.5">
            <Text
              numberOfLines={1}
              className={`shrink text-ostrel-secondary ${compact ? "font-geist-semibold text-[13px] leading-[19px]" : "font-geist-medium text-xs"}`}
            >
              {assistantLabel}
            </Text>
            {modelName !== "" && (
              <Text numberOfLines={1} className="shrink font-geist text-[10px] text-ostrel-muted">
                {modelName}
              </Text>
            )}
            {badge}
          </View>
        ),
        details: (
          <AssistantGenerationDetails
            thinking={item.thinking}
            thinkingDurationMS={item.thinking_duration_ms}
            inProgress={false}
            fontSizeLevel={fontSizeLevel}
          />
        ),
        attachments: item.attachments.length > 0 && (
          <View className="mb-3 items-start gap-3">
            <ChatMessageAttachments attachments={item.attachments} uiEditable={uiEditable} />
          </View>
        ),
        actions: actionsVisible && <ActionRow items={actionItems} role="assistant" compact={compact} />,
        time: <TimeLine text={time} role="assistant" />,
        text: item.text,
        onBodyPress: props.onToggleActions,
        ...(uiEditable && {
          sender: { name: assistantLabel, modelName, badge },
          actionItems: actionsVisible ? actionItems : [],
          timeText: time,
          Icon: PresentationIcon,
        }),
      }}
    />
  );
}

const rowProps = ({ uiEditable, actionsVisible, spacing, fontSizeLevel, bubbleSkin }: SpokenProps) => ({
  enabled: uiEditable,
  highlighted: actionsVisible,
  spacing,
  fontSizeLevel,
  bubbleSkin,
});

const selectionActions = (label: string, onKeepsake?: () => void) => onKeepsake && [{ label, onPress: onKeepsake }];

function useTime({ item, showTime, timeZone }: SpokenProps): string {
  const { t } = useTranslation();
  return showTime ? formatMessageTime(item.created_at, timeZone, currentLocale(), t("message.yesterday")) : "";
}

function TimeLine({ text, role }: { text: string; role: MessageRole }) {
  if (!text) return null;
  return (
    <Text className={`font-geist text-[9px] leading-[13px] text-ostrel-muted ${role === "user" ? "text-right" : ""}`}>
      {text}
    </Text>
  );
}

function useActions(props: SpokenProps, askToDelete?: () => void): MessageActionItem[] {
  const { item, mutationsDisabled: disabled } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const fromUser = item.role === "user";
  const actions: (MessageActionItem | false | undefined)[] = [
    props.canEdit && { id: "edit", icon: "edit-2", label: t("message.edit"), disabled, onPress: props.onEdit },
    // A message with only a picture has no text: copying it would empty the clipboard.
    item.text.trim() !== "" && {
      id: "copy",
      icon: "copy",
      label: t(fromUser ? "message.copy" : "message.copyReply"),
      color: colors.muted,
      onPress: () => void copyText(item.text),
    },
    props.onKeepsake && {
      id: "keepsake",
      icon: "share-2",
      label: t("growth.makeQuote"),
      onPress: props.onKeepsake,
    },
    !fromUser &&
      props.showRegenerate && {
        id: "regenerate",
        icon: "refresh-cw",
        label: t("message.regenerateReply"),
        disabled,
        onPress: () => props.onRegenerateMessage(item.id),
      },
    props.canDelete &&
      askToDelete && {
        id: "delete",
        icon: "trash-2",
        label: t("message.delete"),
        color: colors.danger,
        disabled,
        onPress: askToDelete,
      },
  ];
  return actions.filter((action) => action !== false && action !== undefined);
}
