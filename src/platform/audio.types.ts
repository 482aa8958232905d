/** What a microphone took in, as MPEG-4 audio. */
export interface Recording {
  audio: Uint8Array;
  mimeType: "audio/mp4";
}

/** Makes one recording at a time. */
export interface AudioRecorder {
  /**
   * Asks for the microphone permission if needed, then records for at most a minute. Fails with
   * "microphone_permission_denied" when the user refuses. When the signal is aborted it returns without an error:
   * either nothing was recorded, or the caller ends the recording by `discard`.
   */
  start(signal: AbortSignal): Promise<void>;
  stop(): Promise<Recording>;
  /** Throws away what was recorded and gives the microphone back. */
  discard(): Promise<void>;
}

export const MAX_RECORDING_SECONDS = 60;
export const MAX_RECORDING_BYTES = 2_097_152;
