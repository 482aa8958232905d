import { createStore } from "zustand/vanilla";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { MESSAGE_PATIENCE_MS } from "@/core/shared/deadline";
import { materializeLocalAttachment, readLocalAttachmentBytes } from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { appState } from "@/platform/appState";
import { systemClock, type Timer } from "@/platform/clock";
import { toBase64 } from "@/platform/crypto";
import { serverClient } from "@/session/server/connection";

const START_DEADLINE_MS = 15_000;
const DEFAULT_VOICE_ID = "101001";
const CLIP_TYPES = ["audio/mp4", "audio/wav"];

type SpokenMessage = Pick<PhoneModeMessage, "id" | "text" | "version" | "withdrawn">;

export type PhoneSpeechOptions = {
  /** Empty without a server; recordings on the device play all the same. */
  accessToken: string;
  /** Identifies the conversation. Playback stops when it changes. */
  beingId: string;
  /** The screen is in front. */
  active: boolean;
  voiceId?: string;
  /** The conversation's messages. Playback stops when its message is edited or withdrawn. */
  messages?: readonly SpokenMessage[];
  onError: (text: string) => void;
};

export type SpeechPlaybackState = {
  messageId: string;
  /** Loading until the player reports that it plays. */
  status: "loading" | "playing" | "paused";
  /** The current part's sound as a data address; absent while it is fetched. */
  uri?: string;
  part: number;
  /** Number of parts; 0 until the server has reported it. */
  count: number;
  generation: number;
};

type Sound = { uri: string; count: number };

/** Plays one message at a time: a recording, or a text that the server reads aloud part by part. */
export function createPhoneSpeech(initial: PhoneSpeechOptions, clock = systemClock) {
  const store = createStore<{ state: SpeechPlaybackState | null }>(() => ({ state: null }));
  let options = initial;
  /** Increased whenever playback stops, so that late results of an earlier playback are ignored. */
  let generation = 0;
  let requests = new AbortController();
  let parts = new Map<number, Promise<Sound>>();
  let spoken: SpokenMessage | undefined;
  let watchdog: Timer | undefined;

  const current = () => store.getState().state;

  function show(state: SpeechPlaybackState | null): void {
    clock.clearTimeout(watchdog);
    store.setState({ state });
    if (state?.uri && state.status === "loading") {
      watchdog = clock.setTimeout(() => onEvent("error", state.generation, state.part), START_DEADLINE_MS);
    }
  }

  function stop(): void {
    generation++;
    requests.abort();
    requests = new AbortController();
    parts = new Map();
    spoken = undefined;
    if (current()) show(null);
  }

  function fail(failure: unknown): void {
    stop();
    options.onError(companionRPCErrorMessage(failure, "phone.speechFailed"));
  }

  async function load(messageId: string, part: number, count: number, sound: Promise<Sound>): Promise<void> {
    const mine = generation;
    const loading = { messageId, status: "loading", part, count, generation } as const;
    show(loading);
    try {
      const loaded = await sound;
      if (generation === mine) show({ ...loaded, ...loading, count: loaded.count });
    } catch (failure) {
      if (generation === mine) fail(failure);
    }
  }

  async function synthesize(messageId: string, partIndex: number): Promise<Sound> {
    const { voiceId = DEFAULT_VOICE_ID } = options;
    const { mimeType, audio, partCount } = await serverClient().synthesizePhoneMessage(
      { messageId, partIndex, voiceId },
      { signal: requests.signal, timeoutMs: MESSAGE_PATIENCE_MS },
    );
    if (mimeType !== "audio/mpeg" || audio.length === 0 || partCount <= partIndex) {
      throw new Error("invalid_speech_audio");
    }
    return { uri: dataAddress(mimeType, audio), count: partCount };
  }

  /** Requests each part only once, whether it is needed now or fetched in advance. */
  function fetchPart(messageId: string, part: number): Promise<Sound> {
    const request = parts.get(part) ?? synthesize(messageId, part);
    parts.set(part, request);
    return request;
  }

  async function readClip(attachment: ChatAttachment): Promise<Sound> {
    const { mime_type } = attachment;
    if (!CLIP_TYPES.includes(mime_type)) throw new Error("invalid_audio_type");
    const file = await materializeLocalAttachment(options.accessToken, attachment);
    return { uri: dataAddress(mime_type, await readLocalAttachmentBytes(file)), count: 1 };
  }

  /**
   * Plays a message. Pressing the message that is playing pauses or resumes it. If its sound is still being fetched,
   * that is cancelled.
   */
  function press(messageId: string, play: () => void): void {
    const before = current();
    if (before?.uri && before.messageId === messageId) {
      return show({ ...before, status: before.status === "paused" ? "loading" : "paused" });
    }
    stop();
    if (options.active && appState.isActive() && before?.messageId !== messageId) play();
  }

  function toggle(messageId: string): void {
    press(messageId, () => {
      spoken = options.messages?.find(({ id }) => id === messageId);
      void load(messageId, 0, 0, fetchPart(messageId, 0));
    });
  }

  function toggleAudio(messageId: string, attachment: ChatAttachment): void {
    press(messageId, () => void load(messageId, 0, 1, readClip(attachment)));
  }

  function onEvent(event: string, eventGeneration: number, part: number): void {
    const state = current();
    if (!state?.uri || state.generation !== eventGeneration || state.part !== part) return;
    const { messageId, count, status } = state;
    if (event === "error") return fail(new Error("audio_playback_failed"));
    const hasNext = part + 1 < count;
    if (event === "playing") {
      if (status === "paused") return;
      show({ ...state, status: "playing" });
      // A failure is reported when this part has to be played.
      if (hasNext) fetchPart(messageId, part + 1).catch(() => undefined);
    } else if (hasNext) void load(messageId, part + 1, 0, fetchPart(messageId, part + 1));
    else stop();
  }

  function update(next: PhoneSpeechOptions): void {
    const before = options;
    options = next;
    const isElsewhere = (["beingId", "active", "voiceId"] as const).some((name) => before[name] !== next[name]);
    const message = next.messages?.find(({ id }) => id === current()?.messageId);
    const isOutdated = spoken && (message?.text !== spoken.text || message.version !== spoken.version);
    if (isElsewhere || isOutdated || message?.withdrawn) stop();
  }

  return {
    store,
    update,
    open(): () => void {
      const unsubscribe = appState.subscribe((active) => {
        if (!active) stop();
      });
      return () => {
        unsubscribe();
        stop();
      };
    },
    toggle,
    toggleAudio,
    onEvent,
    stop,
  };
}

const dataAddress = (mimeType: string, bytes: Uint8Array) => `data:${mimeType};base64,${toBase64(bytes)}`;
