/*
 * Draws the reply that is still being written, for the one row that has no message yet. It reads
 * the stream itself by chat and request id, so new words redraw this row and not the list around
 * it. The words go to the presentation as `text`, while a retry notice or a heartbeat takes the
 * place of the body. Actions and time stay empty here.
 */
import { useRouter } from "expo-router";
import {
  AssistantAvatar,
  AssistantGenerationDetails,
  AssistantRecallBadge,
  MessagePresentation,
  useChatFontSize,
} from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { Text } from "@/ui/kit";
import { useStreamingReply } from "../exchange/useStreamingReply";
import { AssistantHeartbeat } from "./AssistantHeartbeat";

/** The being that the user talks with, as its rows show it. */
export type ShownBeing = {
  assistantLabel: string;
  /**
   * Used by the streaming row, which has no message to take the id from. Rows with a message open
   * the being named in that message.
   */
  assistantBeingId: string;
  assistantAvatarRef: string;
  assistantAvatarSymbol: string;
};

type StreamingReplyRowProps = ShownBeing & { chatId: string; requestId: string; chatBubbleSkin: string };

export function StreamingReplyRow(props: StreamingReplyRowProps) {
  const { assistantLabel: name, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol, chatBubbleSkin } = props;
  const reply = useStreamingReply(props.chatId, props.requestId);
  const { t } = useTranslation();
  const router = useRouter();
  const { level } = useChatFontSize();
  const { typingText, typingThinking, retrying, retryAttempt, retryMaxAttempts } = reply;
  // With memory "off" the count is 0, whatever number of recalls the stream reports.
  const badge = <AssistantRecallBadge count={reply.typingMemoryLevel === "off" ? 0 : reply.typingRecallCount} />;
  // A retry is announced even if some words have already arrived. Otherwise the heartbeat shows
  // until the first text or thinking; after that this is `false`, which becomes `undefined` below,
  // so that no body is passed.
  const waiting = retrying ? (
    <Text className="font-geist text-[13px] leading-5 text-ostrel-muted">
      {t("chat.retryingReply", { attempt: retryAttempt, max: retryMaxAttempts })}
    </Text>
  ) : (
    !typingText && !typingThinking && <AssistantHeartbeat />
  );
  return (
    <MessagePresentation
      streaming
      spacing={24}
      fontSizeLevel={level}
      bubbleSkin={chatBubbleSkin}
      body={waiting || undefined}
      data={{
        role: "assistant",
        compact: false,
        showAvatar: true,
        avatar: (
          <AssistantAvatar
            beingId={assistantBeingId}
            name={name}
            symbol={assistantAvatarSymbol}
            avatarRef={assistantAvatarRef}
            uiEditable
            onPress={() => router.navigate({ pathname: "/beings/[beingId]", params: { beingId: assistantBeingId } })}
          />
        ),
        sender: { name, modelName: "", badge },
        details: (
          <AssistantGenerationDetails
            thinking={typingThinking}
            thinkingDurationMS={reply.typingThinkingDurationMS}
            reasoningEnabled={reply.typingReasoningEnabled}
            inProgress={!typingText}
            fontSizeLevel={level}
          />
        ),
        actionItems: [],
        timeText: "",
        text: typingText,
        Icon: PresentationIcon,
      }}
    />
  );
}
