/*
 * Ties one speech machine to a component, feeding it the latest options and returning its state
 * and actions.
 */
import { useEffect, useState } from "react";
import { useStore } from "zustand";
import type { AudioRecorder } from "@/platform/audio";
import { createSpeechInput, identityOf, type SpeechInputOptions } from "./speechInput";

export function useSpeechInput({ recorder, ...options }: SpeechInputOptions & { recorder: AudioRecorder }) {
  const [machine] = useState(() => createSpeechInput(recorder, options));
  const identity = identityOf(options);
  // Must stay before the next effect, so that `open` restores with the new conversation's options.
  useEffect(() => machine.update(options));
  useEffect(() => machine.open(), [machine, identity]);
  const { start, finish, cancel, retry } = machine;
  return { ...useStore(machine.store), start, finish, cancel, retry };
}
