import type { AudioRecorder } from "./audio.types";
import { obeyFaults } from "./faults";

export * from "./audio.types";

export const canRecordAudio = true;

/** Hears the same few bytes every time. */
export function createAudioRecorder(): AudioRecorder {
  return obeyFaults("microphone", {
    start: async () => undefined,
    stop: async () => ({ audio: new Uint8Array([1, 2, 3]), mimeType: "audio/mp4" as const }),
    discard: async () => undefined,
  });
}
