/*
 * Records speech through expo-audio and hands it back as bytes. The native module is optional:
 * without it canRecordAudio is false and creating a recorder throws. The closure remembers the
 * native recorder and whether the audio mode was changed; start sets both and discard undoes both.
 * After a successful stop the file, the native recorder and the audio mode remain until the caller
 * discards.
 */
import { requireOptionalNativeModule } from "expo";
import type { AudioRecorder as NativeRecorder, NativeAudioModule } from "expo-audio";
import { MAX_RECORDING_BYTES, MAX_RECORDING_SECONDS, type AudioRecorder } from "./audio.types";
import { files } from "./files";

export * from "./audio.types";

const audioModule = requireOptionalNativeModule<NativeAudioModule>("ExpoAudio");

export const canRecordAudio = audioModule !== null;

// A minute of speech takes half a megabyte.
const SPEECH = {
  extension: ".m4a",
  sampleRate: 44_100,
  numberOfChannels: 1,
  bitRate: 64_000,
  outputFormat: "mpeg4",
  audioEncoder: "aac",
};

/**
 * Doesn't use the library's hook, which releases its recorder when the screen unmounts: a recording that was just
 * finished would be lost.
 */
export function createAudioRecorder(): AudioRecorder {
  if (!audioModule) throw new Error("audio_recording_unavailable");
  const native = audioModule;
  let recorder: NativeRecorder | undefined;
  let isModeChanged = false;

  async function discard(): Promise<void> {
    // Taken out of the shared variable before the first wait, so an overlapping discard doesn't
    // stop or release the same recorder twice.
    const ending = recorder;
    recorder = undefined;
    try {
      if (ending?.isRecording) await ending.stop().catch(() => undefined);
      if (ending?.uri) await files.delete(ending.uri);
    } finally {
      ending?.release();
      if (isModeChanged) await native.setAudioModeAsync({ allowsRecording: false });
      isModeChanged = false;
    }
  }

  return {
    async start(signal) {
      let { granted } = await native.getRecordingPermissionsAsync();
      // The signal is read again after each wait, as the caller may have given up meanwhile; here
      // that spares the user the permission question.
      if (signal.aborted) return;
      if (!granted) ({ granted } = await native.requestRecordingPermissionsAsync());
      if (signal.aborted) return;
      if (!granted) throw new Error("microphone_permission_denied");
      // Set before the call, so that discard resets the mode even if the call fails or the signal
      // is aborted during it.
      isModeChanged = true;
      await native.setAudioModeAsync({ allowsRecording: true, playsInSilentMode: true, shouldPlayInBackground: false });
      if (signal.aborted) return;
      recorder = new native.AudioRecorder(SPEECH);
      await recorder.prepareToRecordAsync();
      if (!signal.aborted) recorder.record({ forDuration: MAX_RECORDING_SECONDS });
    },
    async stop() {
      try {
        // `canRecord` stays true while the system pauses the recording, as it does when the app leaves the foreground.
        if (recorder?.getStatus().canRecord) await recorder.stop();
        const uri = recorder?.uri;
        if (!uri) throw new Error("missing_recording");
        const size = (await files.info(uri))?.size ?? 0;
        // A missing file counts as empty. At 64,000 bits per second a full minute takes about
        // 480,000 bytes, well below the limit.
        if (size === 0 || size > MAX_RECORDING_BYTES) throw new Error("invalid_recording_size");
        return { audio: await files.readBytes(uri), mimeType: "audio/mp4" };
      } catch (failure) {
        await discard();
        throw failure;
      }
    },
    discard,
  };
}
