import { useEffect } from "react";
import { usePhoneSpeech, type VoicePlaybackController } from "@/conversation/voice";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { useAccessToken } from "@/session/state";

type ConversationSpeechOptions = {
  beingId: string;
  messages: PhoneModeMessage[];
  /** The conversation is in front. */
  active: boolean;
  onError: (text: string) => void;
};

/** Plays voice messages, and reads the being's messages aloud if the server offers that. */
export function useConversationSpeech(options: ConversationSpeechOptions): VoicePlaybackController {
  const accessToken = useAccessToken();
  const voiceId = useClientSettings(({ values }) => values.speech?.ttsVoiceIds[0]);
  const speech = usePhoneSpeech({ ...options, accessToken, voiceId });
  const { state, stop } = speech;
  const readsAloud = useClientSettings(({ values }) => values.speech?.phoneTtsEnabled ?? false);
  const isReading = options.messages.some(({ id, kind }) => id === state?.messageId && kind === "text_message");
  useEffect(() => {
    if (isReading && !readsAloud) stop();
  }, [isReading, readsAloud, stop]);
  return speech;
}
