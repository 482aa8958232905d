import { useEffect, useMemo, useState } from "react";
import { useStore } from "zustand";
import { createPhoneSpeech, type PhoneSpeechOptions, type SpeechPlaybackState } from "./phoneSpeech";
import type { VoicePlayback } from "./voicePlayback";

/** What a conversation's messages and its voice input do with its one player. */
export type VoicePlaybackController = VoicePlayback & {
  state: SpeechPlaybackState | null;
  /** Reads a text message aloud. */
  toggle: (messageId: string) => void;
  /** What the player of that playback and part reports. */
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
