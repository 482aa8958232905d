import {
  readPendingVoice,
  removePendingVoice,
  savePendingVoice,
  setAsidePendingVoice,
  type PendingVoice,
} from "@/data/realtime/pendingVoice";
import { forget } from "@/data/sending/outbox";

export type VoiceKeeper = ReturnType<typeof createVoiceKeeper>;

/** Keeps the finished recording that the server doesn't have yet: on the device, and in memory if that can't store it. */
export function createVoiceKeeper() {
  let kept: PendingVoice | undefined;
  let unwritten: PendingVoice | undefined;

  /** If the file can't be deleted, it is moved away, so that it neither reappears nor blocks the next recording. */
  async function remove(voice: PendingVoice): Promise<void> {
    if (kept?.id === voice.id) kept = undefined;
    await removePendingVoice(voice).catch(() => setAsidePendingVoice(voice.scope));
    // Also removes the row from the conversation. If the message has arrived, the row stays until the stored message
    // replaces it.
    void forget(({ id, state }) => id === voice.id && state !== "sent");
  }

  return {
    /** The recording that a retry would send. */
    current: () => kept,
    hold: (voice: PendingVoice | undefined) => void (kept = voice),

    async write(voice: PendingVoice): Promise<void> {
      unwritten = voice;
      await savePendingVoice(voice);
      unwritten = undefined;
    },

    /** Finds a recording that is left from an earlier attempt. */
    find: async (scope: string): Promise<PendingVoice | undefined> =>
      (await readPendingVoice(scope)) ?? (unwritten?.scope === scope ? unwritten : undefined),

    remove,

    async removeAll(scope: string): Promise<void> {
      try {
        const voice = await readPendingVoice(scope).catch(() => setAsidePendingVoice(scope));
        if (voice) await remove(voice);
      } finally {
        kept = undefined;
        unwritten = undefined;
      }
    },
  };
}
