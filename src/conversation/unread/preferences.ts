import { useEffect, useMemo } from "react";
import { create } from "zustand";
import { createSerialQueue } from "@/core/shared/async";
import { isRecord, parseJson, type JsonRecord } from "@/core/shared/json";
import { useLocalBeingIdentities } from "@/data/projections/chats";
import { keyValue } from "@/platform/keyValue";
import { useAppStore } from "@/session/store";

interface PhoneChatPreference {
  pinned?: boolean;
  muted: boolean;
}

type Preferences = Record<string, PhoneChatPreference>;

interface PhoneChatPreferenceStore {
  /** The user whose preferences are loaded or being loaded. */
  userId: string;
  ready: boolean;
  /** True if loading has failed. Only a forced load tries again. */
  error: boolean;
  byBeing: Preferences;
  /**
   * Loads the preferences. Never rejects. With `force`, unreadable stored preferences are replaced by empty ones,
   * because they would fail again every time.
   */
  hydrate(userId: string, force?: boolean): Promise<void>;
  update(userId: string, beingId: string, patch: Partial<PhoneChatPreference>): Promise<void>;
}

const keyOf = (userId: string) => `ostrel_phone_chat_preferences_${userId}`;

function readPreferences(stored: string | null): Preferences {
  if (!stored) return {};
  const entries = parseJson(stored);
  if (!isRecord(entries)) throw new Error("Invalid phone preferences");
  const isPreference = (entry: [string, unknown]): entry is [string, JsonRecord] => isRecord(entry[1]);
  const read = ({ pinned, muted }: JsonRecord): PhoneChatPreference => ({
    ...(typeof pinned === "boolean" && { pinned }),
    muted: muted === true,
  });
  return Object.fromEntries(
    Object.entries(entries)
      .filter(isPreference)
      .map(([beingId, entry]) => [beingId, read(entry)]),
  );
}

/** Which beings' phone conversations are pinned or muted. Stored on this device, separately for each user. */
export const usePhoneChatPreferenceStore = create<PhoneChatPreferenceStore>()((set, get) => {
  const enqueue = createSerialQueue<"save">();
  /** Increased by every load and save, so that the result of an older load is ignored. */
  let generation = 0;
  let loading: { userId: string; done: Promise<void> } | undefined;

  async function load(userId: string, force: boolean): Promise<void> {
    const mine = generation;
    let result: Partial<PhoneChatPreferenceStore>;
    try {
      const stored = await keyValue.get(keyOf(userId));
      const isDropped = force && !isRecord(parseJson(stored));
      result = { ready: true, byBeing: isDropped ? {} : readPreferences(stored) };
    } catch {
      result = { error: true };
    }
    if (mine !== generation) return;
    loading = undefined;
    set(result);
  }

  return {
    userId: "",
    ready: false,
    error: false,
    byBeing: {},
    hydrate(userId, force = false) {
      if (loading?.userId === userId) return loading.done;
      const held = get();
      if (!force && held.userId === userId && (held.ready || held.error)) return Promise.resolve();
      generation++;
      loading = undefined;
      set({ userId, ready: false, error: false, byBeing: {} });
      if (!userId) return Promise.resolve();
      const done = load(userId, force);
      loading = { userId, done };
      return done;
    },
    update: (userId, beingId, patch) =>
      enqueue("save", async () => {
        const held = get();
        if (!userId || !beingId || held.userId !== userId || !held.ready) {
          throw new Error("Phone preferences unavailable");
        }
        const byBeing = { ...held.byBeing, [beingId]: { muted: false, ...held.byBeing[beingId], ...patch } };
        await keyValue.set(keyOf(userId), JSON.stringify(byBeing));
        if (get().userId !== userId) return;
        generation++;
        loading = undefined;
        set({ byBeing, ready: true, error: false });
      }),
  };
});

/** The signed-in user's choices. The assistant is always pinned. */
export function usePhoneChatPreferences() {
  const userId = useAppStore((state) => state.userId ?? "");
  const beings = useLocalBeingIdentities();
  const store = usePhoneChatPreferenceStore();
  const { hydrate } = store;
  useEffect(() => void hydrate(userId), [hydrate, userId]);

  const isHeld = store.userId === userId;
  const ready = isHeld && store.ready;
  const stored = ready ? store.byBeing : undefined;
  return useMemo(() => {
    const assistants = beings
      .filter(({ sourceType }) => sourceType === "ostrel_assistant")
      .map((being) => being.beingId);
    const isPinFixed = (beingId: string) => assistants.includes(beingId);
    const { hydrate, update } = usePhoneChatPreferenceStore.getState();
    const fixed = assistants.map((id) => [id, { muted: false, ...stored?.[id], pinned: true }]);
    return {
      userId,
      ready,
      error: isHeld && store.error,
      byBeing: { ...stored, ...Object.fromEntries(fixed) } as Preferences,
      isPinFixed,
      retry: () => hydrate(userId, true),
      update: (beingId: string, patch: Partial<PhoneChatPreference>) =>
        update(userId, beingId, isPinFixed(beingId) ? { ...patch, pinned: true } : patch),
    };
  }, [beings, userId, ready, isHeld, store.error, stored]);
}
