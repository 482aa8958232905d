import type { AudioRecorder } from "./audio.types";

export * from "./audio.types";

export const canRecordAudio = true;

/** Returns the same few bytes for every recording. */
export const createAudioRecorder = (): AudioRecorder => ({
  start: async () => undefined,
  stop: async () => ({ audio: new Uint8Array([1, 2, 3]), mimeType: "audio/mp4" }),
  discard: async () => undefined,
});
