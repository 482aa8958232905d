/*
 * Records with the browser's MediaRecorder; canRecordAudio tells whether it exists and can produce
 * MP4. Here start opens the microphone and prepares a promise of the joined data, which stop
 * awaits. The tracks stay open after stop, so discard has to follow to let go of the microphone.
 */
import type { AudioRecorder } from "./audio.types";

export * from "./audio.types";

const FORMAT = "audio/mp4";

export const canRecordAudio =
  typeof MediaRecorder !== "undefined" && Boolean(navigator.mediaDevices) && MediaRecorder.isTypeSupported(FORMAT);

export function createAudioRecorder(): AudioRecorder {
  let recorder: MediaRecorder | undefined;
  let recorded: Promise<Blob> | undefined;

  return {
    async start(signal) {
      const asking = navigator.mediaDevices.getUserMedia({ audio: true });
      const aborted = new Promise<undefined>((resolve) => signal.addEventListener("abort", () => resolve(undefined)));
      // The browser shows its question beside the page, which stays usable: the user may cancel before answering.
      const stream = await Promise.race([asking, aborted]).catch((failure: Error) => {
        throw failure.name === "NotAllowedError" ? new Error("microphone_permission_denied") : failure;
      });
      // When the abort wins the race, the question may still be answered later: a stream granted
      // then is ended at once, and a refusal is ignored.
      if (!stream || signal.aborted) return void asking.then(endStream, () => undefined);
      const started = new MediaRecorder(stream, { mimeType: FORMAT, audioBitsPerSecond: 64_000 });
      // The listeners are in place before recording starts. The browser sends the last data before
      // "stop", so the blob is complete when the promise resolves.
      recorded = new Promise((resolve) => {
        const pieces: Blob[] = [];
        started.addEventListener("dataavailable", ({ data }) => pieces.push(data));
        started.addEventListener("stop", () => resolve(new Blob(pieces)));
      });
      recorder = started;
      started.start();
    },
    async stop() {
      if (!recorder || !recorded) throw new Error("missing_recording");
      if (recorder.state !== "inactive") recorder.stop();
      const audio = new Uint8Array(await (await recorded).arrayBuffer());
      return { audio, mimeType: FORMAT };
    },
    async discard() {
      if (recorder) endStream(recorder.stream);
      recorder = undefined;
      recorded = undefined;
    },
  };
}

function endStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
