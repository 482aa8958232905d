import { createStore } from "zustand/vanilla";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { createSerialQueue } from "@/core/shared/async";
import { setAsidePendingVoice, type PendingVoice } from "@/data/realtime/pendingVoice";
import { appState } from "@/platform/appState";
import { MAX_RECORDING_BYTES, MAX_RECORDING_SECONDS, type AudioRecorder } from "@/platform/audio";
import { systemClock, type Timer } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";
import { deliverVoice, deliveryFailureText, unlessAborted } from "./deliverVoice";
import { createVoiceKeeper } from "./voiceKeeper";

const TICK_MS = 250;
const SHORTEST_MS = 500;

export type SpeechPhase = "idle" | "preparing" | "recording" | "uploading" | "upload_failed" | "canceling";

type Conversation = { mode: "chat" | "phone"; beingId: string } | { mode: "social"; conversationId: string };

export type SpeechInputOptions = Conversation & {
  /** The composer's draft key. */
  draftKey: string;
  /** True while the input is on screen and may record. */
  active: boolean;
  disabled: boolean;
  onStart: () => void;
  /** Resolves with true once the server has the recording, and with false if it has to be sent again. */
  onAudio: (voice: PendingVoice, signal: AbortSignal) => Promise<boolean>;
  onError: (text: string) => void;
  /** Whether the server has a recording that was kept from an earlier attempt. */
  isAccepted?: (voice: PendingVoice) => Promise<boolean>;
  /** Resolves when the server turns out to have the recording after all. May reject when it stops waiting. */
  whenAccepted?: (voice: PendingVoice, signal: AbortSignal) => Promise<void>;
};

const conversationOf = (options: SpeechInputOptions) =>
  options.mode === "social" ? options.conversationId : options.beingId;

/** Identifies the conversation's storage, which holds at most one recording. */
const scopeOf = (options: SpeechInputOptions) => `${options.mode}:${options.draftKey}:${conversationOf(options)}`;

/** When this value changes, the input has to start anew. A finished recording stays stored for the old conversation. */
export const identityOf = (options: SpeechInputOptions) => JSON.stringify([scopeOf(options), options.active]);

/** Counts the seconds of a recording. */
function createStopwatch(clock: typeof systemClock, onSeconds: (seconds: number) => void) {
  let startedAt = 0;
  let ticking: Timer | undefined;
  const elapsedMs = () => Math.min(clock.now() - startedAt, MAX_RECORDING_SECONDS * 1000);
  return {
    elapsedMs,
    start() {
      startedAt = clock.now();
      ticking = clock.setInterval(() => onSeconds(Math.floor(elapsedMs() / 1000)), TICK_MS);
    },
    stop: () => clock.clearInterval(ticking),
  };
}

/** What the parts of one input share. */
interface SpeechJobs {
  options(): SpeechInputOptions;
  /** The signal of the current job. Aborted when another job replaces it. */
  work(): AbortSignal;
  phase(): SpeechPhase;
  show(next: SpeechPhase, seconds?: number): void;
  run(job: () => Promise<void>): Promise<void>;
  overtake(next: SpeechPhase): AbortSignal;
  discardRecorder(): Promise<void>;
}

/** Stores a finished recording and sends it until the server has it. */
function createKeptRecording(jobs: SpeechJobs, keeper: ReturnType<typeof createVoiceKeeper>) {
  const { options, work, phase, show, run, overtake, discardRecorder } = jobs;

  /** Looks for a recording that an earlier attempt left behind. */
  function restore(): Promise<void> {
    const signal = overtake("canceling");
    const { active, isAccepted, onError } = options();
    const scope = scopeOf(options());
    return run(async () => {
      await discardRecorder();
      if (signal.aborted) return;
      keeper.hold(undefined);
      if (!active) return show("idle");
      try {
        const voice = await keeper.find(scope);
        const accepted = voice && (await unlessAborted(signal, isAccepted?.(voice)).catch(() => false));
        if (voice && accepted) await keeper.remove(voice);
        else keeper.hold(voice);
      } catch (failure) {
        if (signal.aborted) return;
        if (isUnreadable(failure)) await setAsidePendingVoice(scope).catch(ignore);
        onError(t("phone.voiceStorageFailed"));
      }
      if (signal.aborted) return;
      showKept(signal);
    });
  }

  function cancel(): Promise<void> {
    const signal = overtake("canceling");
    const scope = scopeOf(options());
    const { onError } = options();
    return run(async () => {
      await discardRecorder();
      try {
        await keeper.removeAll(scope);
      } catch {
        if (!signal.aborted) onError(t("phone.voiceStorageFailed"));
      }
      if (!signal.aborted) show("idle");
    });
  }

  async function retry(): Promise<void> {
    const voice = keeper.current();
    if (phase() !== "upload_failed" || !voice || !options().active || options().disabled) return;
    const signal = work();
    show("uploading");
    await run(() => keepAndDeliver(voice, signal));
  }

  async function keepAndDeliver(voice: PendingVoice, signal: AbortSignal): Promise<void> {
    const { onAudio, onError } = options();
    const onArrived = () => run(() => forgetDelivered(voice));
    const failure = await deliverVoice(voice, keeper, { signal, send: onAudio, onArrived });
    if (signal.aborted) return;
    showKept(signal);
    if (failure) onError(failure);
  }

  function showKept(signal: AbortSignal): void {
    const voice = keeper.current();
    if (voice) offerRetry(voice, signal);
    else show("idle");
  }

  /**
   * Offers to send the recording again. If it turns out to have arrived, the offer is withdrawn, so that it isn't sent
   * twice.
   */
  function offerRetry(voice: PendingVoice, signal: AbortSignal): void {
    show("upload_failed", Math.ceil(voice.durationMs / 1000));
    options()
      .whenAccepted?.(voice, signal)
      .then(() => run(() => forgetDelivered(voice)), ignore);
  }

  async function forgetDelivered(voice: PendingVoice): Promise<void> {
    await keeper.remove(voice).catch(ignore);
    if (phase() === "upload_failed" && !keeper.current()) show("idle");
  }

  return { restore, cancel, retry, keepAndDeliver };
}

export type SpeechMachine = ReturnType<typeof createSpeechInput>;

/**
 * Records one voice message at a time and sends it. A finished recording is stored on the device until the server has
 * accepted or refused it, or until `cancel` deletes it. Jobs run one after the other, so the recorder is never
 * discarded while it is starting or stopping. A job whose signal is aborted has been replaced by another one. It still
 * stores what the user has finished, but shows nothing.
 */
export function createSpeechInput(recorder: AudioRecorder, initial: SpeechInputOptions, clock = systemClock) {
  const store = createStore<{ phase: SpeechPhase; seconds: number }>(() => ({ phase: "idle", seconds: 0 }));
  let options = initial;
  let work = new AbortController();
  /** The user wants to record while the input is still looking for an earlier recording. */
  let isAwaited = false;
  const queue = createSerialQueue();
  const keeper = createVoiceKeeper();
  const stopwatch = createStopwatch(clock, (seconds) => {
    show("recording", seconds);
    if (seconds === MAX_RECORDING_SECONDS) void finish();
  });

  const phase = () => store.getState().phase;
  const discardRecorder = () => recorder.discard().catch(ignore);

  function show(next: SpeechPhase, seconds = store.getState().seconds): void {
    if (next !== "recording") stopwatch.stop();
    store.setState({ phase: next, seconds });
  }

  const run = (job: () => Promise<void>) => queue("input", job);
  const jobs: SpeechJobs = {
    options: () => options,
    work: () => work.signal,
    phase,
    show,
    run,
    overtake,
    discardRecorder,
  };
  const { restore, cancel, retry, keepAndDeliver } = createKeptRecording(jobs, keeper);

  /** Aborts the current job and returns the signal for the next one. */
  function overtake(next: SpeechPhase): AbortSignal {
    isAwaited = false;
    work.abort();
    work = new AbortController();
    show(next, 0);
    return work.signal;
  }

  function reset(): Promise<void> {
    const signal = overtake("canceling");
    return run(async () => {
      await discardRecorder();
      if (!signal.aborted) show("idle");
    });
  }

  async function start(): Promise<void> {
    if (phase() === "canceling") {
      isAwaited = true;
      await run(async () => undefined);
      if (!isAwaited) return;
      isAwaited = false;
    }
    const { active, disabled, onStart, onError } = options;
    if (phase() !== "idle" || !active || disabled || !appState.isActive()) return;
    const signal = overtake("preparing");
    onStart();
    await run(async () => {
      try {
        if (!signal.aborted) await recorder.start(signal);
      } catch (failure) {
        await discardRecorder();
        if (signal.aborted) return;
        show("idle");
        const isRefused = failure instanceof Error && failure.message === "microphone_permission_denied";
        onError(
          companionRPCErrorMessage(failure, isRefused ? "phone.asrPermissionDenied" : "phone.asrRecordingFailed"),
        );
        return;
      }
      if (signal.aborted) return;
      // Android's permission dialog for the microphone covers the app. If the user has left the app from there, don't
      // record.
      if (!appState.isActive()) return void reset();
      stopwatch.start();
      show("recording", 0);
    });
  }

  async function finish(): Promise<void> {
    isAwaited = false;
    if (phase() === "preparing") return cancel();
    if (phase() !== "recording") return;
    const durationMs = stopwatch.elapsedMs();
    const { signal } = work;
    const [scope, session, { onError }] = [scopeOf(options), currentSession(), options];
    show("uploading");
    await run(async () => {
      let voice: PendingVoice;
      try {
        if (durationMs < SHORTEST_MS) {
          if (signal.aborted) return;
          show("idle");
          return onError(t("phone.voiceTooShort"));
        }
        const { audio, mimeType } = await recorder.stop();
        if (audio.length === 0 || audio.length > MAX_RECORDING_BYTES) throw new Error("invalid_audio_size");
        if (!session.holds()) return;
        voice = { id: randomUUID(), scope, audio, mimeType, durationMs };
      } catch (failure) {
        if (signal.aborted) return;
        show("idle");
        return onError(deliveryFailureText(failure));
      } finally {
        await discardRecorder();
      }
      keeper.hold(voice);
      await keepAndDeliver(voice, signal);
    });
  }

  function followApp(active: boolean): void {
    if (active && (phase() === "idle" || phase() === "canceling")) void restore();
    // Android's permission dialog for the microphone also takes the app out of the foreground, so "preparing" isn't
    // interrupted.
    else if (!active && phase() !== "idle" && phase() !== "preparing") void reset();
  }

  return {
    store,
    update: (next: SpeechInputOptions) => void (options = next),
    /** Starts the input; returns a function that ends it. Call it again when the identity has changed. */
    open(): () => void {
      const unsubscribe = appState.subscribe(followApp);
      void restore();
      return () => {
        unsubscribe();
        void reset();
      };
    },
    start,
    finish,
    cancel,
    retry,
  };
}

const ignore = () => undefined;

const isUnreadable = (failure: unknown) => failure instanceof Error && failure.message === "invalid_pending_voice";
