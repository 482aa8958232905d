/*
 * Shares one playback with everything below it through a context and mounts a hidden player while
 * the state has a sound. Player events go back to onEvent with the generation and part they were
 * rendered for, so late ones can be told apart.
 */
import { useEffect, useState, type ReactNode } from "react";
import { PhoneSpeechPlayer } from "@/platform/hiddenPlayer";
import { useScreenFocused } from "@/slots/seam";
import { AppFeedback } from "@/ui/feedback";
import { usePhoneSpeech } from "./usePhoneSpeech";
import { VoicePlaybackContext } from "./voicePlayback";

type VoicePlaybackProviderProps = {
  accessToken: string;
  /** Identifies the conversation. Playback stops when it changes. */
  scope: string;
  /** The messages on screen. Playback stops when its message is removed. */
  messageIds: readonly string[];
  children: ReactNode;
};

/** One player for all voice messages of a screen. */
export function VoicePlaybackProvider({ accessToken, scope, messageIds, children }: VoicePlaybackProviderProps) {
  const [error, setError] = useState("");
  const active = useScreenFocused();
  const playback = usePhoneSpeech({ accessToken, beingId: scope, active, onError: setError });
  const { state, stop, onEvent } = playback;
  // False while nothing plays. If "9" plays and messageIds becomes ["10"], it turns true and the
  // effect stops playback after the render.
  const isGone = state !== null && !messageIds.includes(state.messageId);
  useEffect(() => {
    if (isGone) stop();
  }, [isGone, stop]);
  // The player's key joins generation and part, so another part mounts a new player instead of
  // reusing the old one.
  return (
    <VoicePlaybackContext value={playback}>
      {children}
      {state?.uri && (
        <PhoneSpeechPlayer
          key={`${state.generation}:${state.part}`}
          uri={state.uri}
          paused={state.status === "paused"}
          onEvent={(event) => onEvent(event, state.generation, state.part)}
        />
      )}
      <AppFeedback message={error} onDismiss={() => setError("")} />
    </VoicePlaybackContext>
  );
}
