import { useEffect, useMemo, useState } from "react";
import { useStore } from "zustand";
import { createPhoneSpeech, type PhoneSpeechOptions, type SpeechPlaybackState } from "./phoneSpeech";
import type { VoicePlayback } from "./voicePlayback";

/** The player of a conversation, shared by its messages and its voice input. */
export type VoicePlaybackController = VoicePlayback & {
  state: SpeechPlaybackState | null;
  /** Reads a text message aloud. */
  toggle: (messageId: string) => void;
  /** Handles an event of the player. `generation` and `part` tell to which playback it belongs. */
  onEvent: (event: string, generation: number, part: number) => void;
};

export function usePhoneSpeech(options: PhoneSpeechOptions): VoicePlaybackController {
  const [speech] = useState(() => createPhoneSpeech(options));
  useEffect(() => speech.open(), [speech]);
  useEffect(() => speech.update(options));
  const state = useStore(speech.store, (held) => held.state);
  return useMemo(() => {
    const { toggle, toggleAudio, onEvent, stop } = speech;
    return { state, toggle, toggleAudio, onEvent, stop };
  }, [speech, state]);
}
