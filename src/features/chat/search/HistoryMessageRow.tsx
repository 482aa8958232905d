import { memo, useMemo } from "react";
import { View } from "react-native";
import { ChatMessageAttachments } from "@/conversation/messages/attachments/ChatMessageAttachments";
import { MessageMarkdown } from "@/conversation/messages/markdown/MessageMarkdown";
import { formatMessageDate } from "@/conversation/messages/time/messageTime";
import { VoiceClip, voiceClipOf } from "@/conversation/voice/VoiceClip";
import { currentLocale, useTranslation } from "@/core/i18n";
import { parseChatAttachments } from "@/data/projections/chatMessage";
import type { SpokenMessage } from "@/data/queries/messages";
import { OstrelLogo } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

type HistoryMessageRowProps = {
  message: SpokenMessage;
  beingName: string;
  /** The time zone of the user's profile, as in the chat. */
  timeZone: string;
  startsDay: boolean;
  /** Set only for the found message. */
  foundKeyword?: string;
};

export const HistoryMessageRow = memo(function HistoryMessageRow(props: HistoryMessageRowProps) {
  const { message, startsDay, foundKeyword } = props;
  const found = foundKeyword !== undefined;
  return (
    <View className="pb-5">
      {startsDay && <DayChip time={message.createdAt} timeZone={props.timeZone} />}
      <View
        className={found ? "-mx-2.5 rounded-[22px] border border-ostrel-accent/45 bg-ostrel-accent-soft/45 p-2.5" : ""}
      >
        {found && <FoundMark keyword={foundKeyword} />}
        {message.role === "user" ? <UserMessage {...props} /> : <BeingMessage {...props} />}
      </View>
    </View>
  );
});

export function DayChip({ time, timeZone }: { time: number; timeZone: string }) {
  return (
    <View className="mb-4 self-center rounded-full bg-ostrel-soft px-3 py-0.5">
      <ProductText role="caption" tone="muted">
        {formatMessageDate(time, timeZone, currentLocale())}
      </ProductText>
    </View>
  );
}

function FoundMark({ keyword }: { keyword: string }) {
  const { t } = useTranslation();
  return (
    <View className="mb-2 flex-row items-center gap-2 px-1">
      <View className="size-1.5 rounded-full bg-ostrel-accent" />
      <ProductText role="caption" tone="accent" numberOfLines={1} className="flex-1">
        {t("chat.search.located", { keyword })}
      </ProductText>
    </View>
  );
}

function UserMessage({ message, foundKeyword }: HistoryMessageRowProps) {
  const ground = foundKeyword === undefined ? "bg-ostrel-soft" : "bg-ostrel-accent/12";
  return (
    <View className="max-w-[82%] items-end gap-2 self-end">
      <Attachments message={message} />
      {message.text !== "" && (
        <View className={`max-w-full rounded-[18px] rounded-br-md px-3.5 py-2.5 ${ground}`}>
          <MessageMarkdown text={message.text} selectable trimTrailingParagraphSpacing />
        </View>
      )}
    </View>
  );
}

function BeingMessage({ message, beingName }: HistoryMessageRowProps) {
  return (
    <View className="items-start gap-2">
      <View className="flex-row items-center gap-2">
        <View className="size-[26px] items-center justify-center rounded-lg bg-ostrel-accent-soft">
          <OstrelLogo size={22} />
        </View>
        <ProductText role="caption" tone="secondary">
          {beingName}
        </ProductText>
      </View>
      <Attachments message={message} />
      <MessageMarkdown text={message.text} selectable trimTrailingParagraphSpacing />
    </View>
  );
}

function Attachments({ message }: Pick<HistoryMessageRowProps, "message">) {
  const attachments = useMemo(() => parseChatAttachments(message.attachmentsJSON), [message.attachmentsJSON]);
  const clip = voiceClipOf({ attachments });
  if (clip) return <VoiceClip message={{ ...message, attachments }} clip={clip} />;
  return <ChatMessageAttachments attachments={attachments} />;
}
