import { createStore } from "zustand/vanilla";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionRPCErrorReason } from "@/core/rpc/failureTexts";
import { protocolErrorMessage } from "@/core/rpc/protocolErrors";
import { currentSession } from "@/core/sessionGuard";
import { createSerialQueue } from "@/core/shared/async";
import {
  readPendingVoice,
  removePendingVoice,
  savePendingVoice,
  setAsidePendingVoice,
  type PendingVoice,
} from "@/data/realtime/pendingVoice";
import { appState } from "@/platform/appState";
import { MAX_RECORDING_BYTES, MAX_RECORDING_SECONDS, type AudioRecorder } from "@/platform/audio";
import { systemClock, type Timer } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";

const TICK_MS = 250;
const SHORTEST_MS = 500;

export type SpeechPhase = "idle" | "preparing" | "recording" | "uploading" | "upload_failed" | "canceling";

type Conversation = { mode: "chat" | "phone"; beingId: string } | { mode: "social"; conversationId: string };

export type SpeechInputOptions = Conversation & {
  /** The composer's draft key. */
  draftKey: string;
  /** On screen, and may record. */
  active: boolean;
  disabled: boolean;
  onStart: () => void;
  /** Gives true once the server has the recording, false when it must be tried again. */
  onAudio: (voice: PendingVoice, signal: AbortSignal) => Promise<boolean>;
  onError: (text: string) => void;
  /** Whether the server has a recording that was kept from an earlier attempt. */
  isAccepted?: (voice: PendingVoice) => Promise<boolean>;
  /** Settles when the server turns out to have a recording after all; may fail when it gives up waiting. */
  whenAccepted?: (voice: PendingVoice, signal: AbortSignal) => Promise<void>;
};

const conversationOf = (options: SpeechInputOptions) =>
  options.mode === "social" ? options.conversationId : options.beingId;

/** The place that keeps at most one recording. */
const scopeOf = (options: SpeechInputOptions) => `${options.mode}:${options.draftKey}:${conversationOf(options)}`;

/** With another identity the input begins anew; what it had finished stays kept for the old one. */
export const identityOf = (options: SpeechInputOptions) => JSON.stringify([scopeOf(options), options.active]);

function isContentRejection(failure: unknown): boolean {
  const reason = companionRPCErrorReason(failure);
  return (
    codeOf(failure) === "APP-CONTENT-001" || reason === "APP-CONTENT-001" || reason === "contentModeration.blocked"
  );
}

const codeOf = (failure: unknown) => (failure as { code?: unknown } | undefined)?.code;

function deliveryFailureText(failure: unknown): string {
  const code = codeOf(failure);
  if (code === "APP-CONTENT-001" || code === "APP-CONTENT-002") {
    return protocolErrorMessage(code, (failure as { categories?: unknown }).categories);
  }
  const isStorage = code === "phone.voiceStorageFailed";
  return companionRPCErrorMessage(failure, isStorage ? "phone.voiceStorageFailed" : "phone.sendFailed");
}

export type SpeechMachine = ReturnType<typeof createSpeechInput>;

/**
 * Records one voice message at a time and brings it to the server. From the moment it is finished a recording is kept
 * on the device until the server has it; only `cancel` throws it away. Jobs run one after the other, so the recorder is
 * never discarded while it starts or stops. A job whose signal has aborted was overtaken: it still keeps what the user
 * finished, but shows and says nothing.
 */
export function createSpeechInput(recorder: AudioRecorder, initial: SpeechInputOptions, clock = systemClock) {
  const store = createStore<{ phase: SpeechPhase; seconds: number }>(() => ({ phase: "idle", seconds: 0 }));
  let options = initial;
  /** What a retry sends. */
  let kept: PendingVoice | undefined;
  /** A recording that only memory holds, because the device couldn't store it. */
  let unwritten: PendingVoice | undefined;
  let work = new AbortController();
  const queue = createSerialQueue();
  let ticking: Timer | undefined;

  const phase = () => store.getState().phase;
  const discardRecorder = () => recorder.discard().catch(ignore);

  function show(next: SpeechPhase, seconds = store.getState().seconds): void {
    if (next !== "recording") clock.clearInterval(ticking);
    store.setState({ phase: next, seconds });
  }

  const run = (job: () => Promise<void>) => queue("input", job);

  /** Ends what runs and gives the signal of what comes next. */
  function overtake(next: SpeechPhase): AbortSignal {
    work.abort();
    work = new AbortController();
    show(next, 0);
    return work.signal;
  }

  /** What can't be deleted is moved away: it must neither come back nor block the next recording. */
  async function remove(voice: PendingVoice): Promise<void> {
    if (kept?.id === voice.id) kept = undefined;
    await removePendingVoice(voice).catch(() => setAsidePendingVoice(voice.scope));
  }

  function reset(): Promise<void> {
    const signal = overtake("canceling");
    return run(async () => {
      await discardRecorder();
      if (!signal.aborted) show("idle");
    });
  }

  function cancel(): Promise<void> {
    const signal = overtake("canceling");
    const scope = scopeOf(options);
    const { onError } = options;
    return run(async () => {
      await discardRecorder();
      try {
        const voice = await readPendingVoice(scope).catch(() => setAsidePendingVoice(scope));
        if (voice) await remove(voice);
      } catch {
        if (!signal.aborted) onError(t("phone.voiceStorageFailed"));
      }
      kept = undefined;
      unwritten = undefined;
      if (!signal.aborted) show("idle");
    });
  }

  /** Looks for a recording that an earlier attempt left behind. */
  function restore(): Promise<void> {
    const signal = overtake("canceling");
    const { active, isAccepted, onError } = options;
    const scope = scopeOf(options);
    return run(async () => {
      await discardRecorder();
      if (signal.aborted) return;
      kept = undefined;
      if (!active) return show("idle");
      try {
        const voice = (await readPendingVoice(scope)) ?? (unwritten?.scope === scope ? unwritten : undefined);
        const accepted = voice && (await unlessAborted(signal, isAccepted?.(voice)).catch(() => false));
        if (voice && accepted) await remove(voice);
        else kept = voice;
      } catch (failure) {
        if (signal.aborted) return;
        if (isUnreadable(failure)) await setAsidePendingVoice(scope).catch(ignore);
        onError(t("phone.voiceStorageFailed"));
      }
      if (signal.aborted) return;
      if (kept) offerRetry(kept, signal);
      else show("idle");
    });
  }

  async function start(): Promise<void> {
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
      // The question for the microphone covers the app, but whoever has left it meanwhile isn't recorded.
      if (appState.isActive()) beginRecording();
      else void reset();
    });
  }

  let startedAt = 0;
  function beginRecording(): void {
    startedAt = clock.now();
    show("recording", 0);
    ticking = clock.setInterval(() => {
      const seconds = Math.min(MAX_RECORDING_SECONDS, Math.floor((clock.now() - startedAt) / 1000));
      show("recording", seconds);
      if (seconds === MAX_RECORDING_SECONDS) void finish();
    }, TICK_MS);
  }

  async function finish(): Promise<void> {
    if (phase() === "preparing") return cancel();
    if (phase() !== "recording") return;
    const durationMs = Math.min(clock.now() - startedAt, MAX_RECORDING_SECONDS * 1000);
    const { signal } = work;
    const [scope, session, { onError }] = [scopeOf(options), currentSession(), options];
    show("uploading");
    await run(async () => {
      try {
        if (durationMs < SHORTEST_MS) {
          if (signal.aborted) return;
          show("idle");
          return onError(t("phone.voiceTooShort"));
        }
        const { audio, mimeType } = await recorder.stop();
        if (audio.length === 0 || audio.length > MAX_RECORDING_BYTES) throw new Error("invalid_audio_size");
        if (!session.holds()) return;
        kept = { id: randomUUID(), scope, audio, mimeType, durationMs };
      } catch (failure) {
        if (signal.aborted) return;
        show("idle");
        return onError(deliveryFailureText(failure));
      } finally {
        await discardRecorder();
      }
      await keepAndDeliver(kept, signal);
    });
  }

  async function retry(): Promise<void> {
    if (phase() !== "upload_failed" || !kept || !options.active || options.disabled) return;
    const voice = kept;
    const { signal } = work;
    show("uploading");
    await run(() => keepAndDeliver(voice, signal));
  }

  async function keepAndDeliver(voice: PendingVoice, signal: AbortSignal): Promise<void> {
    const { onAudio, onError } = options;
    const fail = (text: string) => {
      if (signal.aborted) return;
      if (kept) offerRetry(kept, signal);
      else show("idle");
      onError(text);
    };
    unwritten = voice;
    try {
      // Before anything else, also when the user has left the app meanwhile.
      await savePendingVoice(voice);
      unwritten = undefined;
    } catch {
      return fail(t("phone.voiceStorageFailed"));
    }
    if (signal.aborted) return;
    const delivery = onAudio(voice, signal);
    // Also when nobody waits for the answer any more.
    void delivery.then((accepted) => (accepted ? run(() => forgetDelivered(voice)) : undefined), ignore);
    try {
      const accepted = await unlessAborted(signal, delivery);
      if (signal.aborted) return;
      if (accepted) show("idle");
      else offerRetry(voice, signal);
    } catch (failure) {
      if (!isContentRejection(failure)) return fail(deliveryFailureText(failure));
      try {
        await remove(voice);
        fail(deliveryFailureText(failure));
      } catch {
        kept = voice;
        fail(t("phone.voiceStorageFailed"));
      }
    }
  }

  /** A message that arrives late settles it as well: nobody should send it again. */
  function offerRetry(voice: PendingVoice, signal: AbortSignal): void {
    show("upload_failed", Math.ceil(voice.durationMs / 1000));
    options.whenAccepted?.(voice, signal).then(() => run(() => forgetDelivered(voice)), ignore);
  }

  async function forgetDelivered(voice: PendingVoice): Promise<void> {
    await remove(voice).catch(ignore);
    if (phase() === "upload_failed" && !kept) show("idle");
  }

  function followApp(active: boolean): void {
    if (active && (phase() === "idle" || phase() === "canceling")) void restore();
    // The question for the microphone takes the app out of the foreground too.
    else if (!active && phase() !== "idle" && phase() !== "preparing") void reset();
  }

  return {
    store,
    update: (next: SpeechInputOptions) => void (options = next),
    /** Call it again, after its end, for another identity. */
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

/** Nobody waits for an answer to what was given up: then it is undefined at once. */
function unlessAborted<Answer>(signal: AbortSignal, answer: Promise<Answer> | undefined): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    if (signal.aborted) resolve(undefined);
    signal.addEventListener("abort", () => resolve(undefined));
    Promise.resolve(answer).then(resolve, reject);
  });
}
