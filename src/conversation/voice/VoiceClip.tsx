import { ActivityIndicator, Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatAttachment, ChatMessage } from "@/data/projections/chatMessage";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { BreathingDots } from "../messages/marks/BreathingDot";
import { useVoicePlayback } from "./voicePlayback";

type ClipMessage = Pick<ChatMessage, "id" | "attachments" | "text"> &
  Partial<Pick<ChatMessage, "asr_error_code" | "delivery_status">>;

/** The recording of a voice message. Undefined if the message contains anything else. */
export function voiceClipOf({ attachments }: Pick<ChatMessage, "attachments">): ChatAttachment | undefined {
  const [only, ...others] = attachments;
  const isClip = others.length === 0 && (only?.duration_ms ?? 0) > 0 && only?.mime_type.startsWith("audio/");
  return isClip ? only : undefined;
}

const isTranscribing = (message: ClipMessage) =>
  voiceClipOf(message) !== undefined &&
  !message.text.trim() &&
  !message.asr_error_code &&
  message.delivery_status !== "failed";

/** Plays a recording. Also shows while the server is still transcribing it. */
export function VoiceClip({ message, clip }: { message: ClipMessage; clip: ChatAttachment }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const playback = useVoicePlayback();
  const status = playback?.state?.messageId === message.id ? playback.state.status : undefined;
  const transcribing = isTranscribing(message);
  const seconds = Math.max(1, Math.ceil((clip.duration_ms ?? 0) / 1000));
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t("phone.voicePlay")}
        disabled={!playback}
        onPress={() => playback?.toggleAudio(message.id, clip)}
        className="min-h-9 min-w-20 flex-row items-center gap-2 active:opacity-65"
        style={{ marginBottom: message.text.trim() || transcribing ? 4 : 0 }}
      >
        {status === "loading" ? (
          <ActivityIndicator size="small" color={colors.secondary} />
        ) : (
          <PresentationIcon name={status === "playing" ? "pause" : "play"} size={18} color={colors.secondary} />
        )}
        <Text className="font-geist-medium text-sm text-ostrel-ink">{`${seconds}″`}</Text>
      </Pressable>
      {transcribing && (
        <View
          accessible
          aria-busy
          accessibilityLabel={t("message.voiceTranscribing")}
          className="flex-row items-center gap-1.5"
        >
          <Text className="font-geist text-[13px] leading-5 text-ostrel-muted">{t("message.voiceTranscribing")}</Text>
          <BreathingDots size={6} color={colors.muted} />
        </View>
      )}
    </>
  );
}
