import { useCallback, useEffect, useState } from "react";
import { View } from "react-native";
import type { MessageMenuController } from "@/conversation/phone/menu";
import { socialContent } from "@/conversation/phone/messageKinds";
import { PhoneMessageRow } from "@/conversation/phone/PhoneMessageRow";
import { PhoneMessageStatus } from "@/conversation/phone/PhoneMessageStatus";
import { PhoneStickerImage } from "@/conversation/stickers";
import { useVoicePlayback } from "@/conversation/voice/voicePlayback";
import { useTranslation } from "@/core/i18n";
import type {
  SocialActor,
  SocialAttachment,
  SocialConversation,
  SocialMessage,
} from "@/core/rpc/gen/companion/v1/social_pb";
import { getCachedLocalAttachmentURI, materializeLocalAttachment } from "@/data/media/attachments";
import type { OutgoingMessage } from "@/data/sending/outbox";
import { socialChatAttachment } from "@/data/social/sync";
import { accessToken } from "@/session/state";
import { useDisplayUri } from "@/ui/media/displayUri";
import { SocialAvatar } from "@/ui/media/SocialImages";

const AVATAR_SIZE = 28;

type SocialMessageRowProps = {
  message: SocialMessage;
  conversation: SocialConversation;
  me: SocialActor;
  menu: MessageMenuController;
  /** The message on its way that this row stands for. */
  outgoing?: OutgoingMessage;
  showAvatar: boolean;
  onRetry: (failed: OutgoingMessage) => void;
};

/** A person's message, drawn as a being's is. */
export function SocialMessageRow(props: SocialMessageRowProps) {
  const { message, conversation, me, menu, outgoing, showAvatar, onRetry } = props;
  const { t } = useTranslation();
  const playback = useVoicePlayback();
  const isOwn = message.senderId === conversation.myActorId;
  const content = outgoing?.content;
  const attachment = message.attachment && {
    ...socialChatAttachment(message.attachment),
    ...(content?.kind === "image" && { local_uri: content.image.uri }),
  };
  const { kind, text } = socialContent(message, t);
  return (
    <PhoneMessageRow
      message={{
        kind,
        attachment,
        role: isOwn ? "user" : "assistant",
        text,
        withdrawn: message.deleted,
        duration_ms: message.attachment?.durationMs,
      }}
      menu={menu}
      showAvatar={showAvatar}
      avatar={
        <View style={{ width: AVATAR_SIZE }}>
          {(isOwn || showAvatar) && <SocialAvatar actor={isOwn ? me : conversation.peer} size={AVATAR_SIZE} />}
        </View>
      }
      withdrawnText={t("social.deletedMessage")}
      allowTranscript={false}
      stickerAvailable
      renderSticker={(active) => <SocialSticker attachment={message.attachment} active={active} />}
      speechStatus={playback?.state?.messageId === message.id ? playback.state.status : undefined}
      onSpeak={kind === "voice_message" && attachment ? () => playback?.toggleAudio(message.id, attachment) : undefined}
      status={
        outgoing && (
          <PhoneMessageStatus
            sending={outgoing.state !== "failed"}
            onRetry={outgoing.state === "failed" ? () => onRetry(outgoing) : undefined}
            retryLabel={t("social.retry")}
          />
        )
      }
    />
  );
}

/** A sticker on its way has no picture yet. */
function SocialSticker({ attachment, active }: { attachment?: SocialAttachment; active: boolean }) {
  const [file, setFile] = useState(() => ({
    uri: attachment ? getCachedLocalAttachmentURI(socialChatAttachment(attachment)) : "",
    error: undefined as unknown,
  }));
  const id = attachment?.id;
  const load = useCallback(() => {
    if (!attachment) return () => {};
    let isShown = true;
    const show = (next: typeof file) => isShown && setFile(next);
    materializeLocalAttachment(accessToken(), socialChatAttachment(attachment)).then(
      (uri) => show({ uri, error: undefined }),
      (error: unknown) => show({ uri: "", error }),
    );
    return () => void (isShown = false);
    // Each sync brings a new record of the same file.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [id]);
  useEffect(load, [load]);
  const retry = () => {
    setFile({ uri: "", error: undefined });
    load();
  };
  const uri = useDisplayUri(file.uri);
  return <PhoneStickerImage mode="message" stickerId="" active={active} source={{ uri, error: file.error, retry }} />;
}
