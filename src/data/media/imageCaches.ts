import { buildContentURL } from "@/core/rpc/serverAddress";
import { createLimit } from "@/core/shared/async";
import { files } from "@/platform/files";
import { downloadContent } from "./downloadContent";
import { createMediaFolder } from "./mediaFolder";

export interface ImageCacheSnapshot {
  /** The image's file, or "" while there is none. */
  uri: string;
  /** Why the last attempt failed. */
  error: unknown;
}

/** Server images of one kind, each kept under the reference that the account's rows name. */
export type ImageCache = ReturnType<typeof createImageCache>;

interface ImageCacheEntry {
  snapshot: ImageCacheSnapshot;
  /** How many downloads and drafts are being stored. */
  producers: number;
  /** What callers wait for: the first image that is stored, or the failure of the last producer. */
  outcome?: Outcome;
}

interface Outcome {
  promise: Promise<string>;
  resolve(uri: string): void;
  reject(error: unknown): void;
}

type WriteImage = (partial: string, signal: AbortSignal) => Promise<void>;

const EMPTY: ImageCacheSnapshot = { uri: "", error: null };
const RESET = "image_cache_reset";
const EXTENSIONS = ["jpg", "png", "gif"];

interface ImageCacheOptions {
  resource: string;
  referenceParameter: string;
  /** Limits how many images are downloaded at once, for kinds that can have hundreds. */
  inTurn?: ReturnType<typeof createLimit>;
}

export function createImageCache({ resource, referenceParameter, inTurn = (job) => job() }: ImageCacheOptions) {
  const folder = createMediaFolder(resource);
  const entries = new Map<string, ImageCacheEntry>();
  const listeners = new Map<string, Set<() => void>>();

  const storedUri = (reference: string) => {
    const stored = EXTENSIONS.map((extension) => folder.find(`${encodeURIComponent(reference)}.${extension}`));
    return stored.find(Boolean)?.uri ?? "";
  };
  const notify = (reference: string) => {
    for (const listener of [...(listeners.get(reference) ?? [])]) listener();
  };
  const show = (reference: string, entry: ImageCacheEntry, snapshot: ImageCacheSnapshot) => {
    entry.snapshot = snapshot;
    notify(reference);
  };

  const entryFor = (reference: string): ImageCacheEntry => {
    const known = entries.get(reference);
    if (known) return known;
    const uri = storedUri(reference);
    const entry: ImageCacheEntry = { snapshot: uri ? { uri, error: null } : EMPTY, producers: 0 };
    entries.set(reference, entry);
    return entry;
  };
  // Screens may have asked before the folder was read.
  void folder.loaded.then(() => {
    for (const [reference, entry] of entries) {
      const uri = entry.snapshot.uri || storedUri(reference);
      if (!entry.snapshot.uri && uri) show(reference, entry, { uri, error: null });
    }
  });

  async function produce(reference: string, entry: ImageCacheEntry, write: WriteImage): Promise<string> {
    const isCurrent = () => entries.get(reference) === entry;
    const stem = encodeURIComponent(reference);
    const outcome = (entry.outcome ??= createOutcome());
    entry.producers++;
    if (entry.snapshot.error) show(reference, entry, EMPTY);
    const saving = folder.save({
      stem,
      async write(partial, signal) {
        await write(partial, signal);
        return `${stem}.${await imageExtension(partial)}`;
      },
      existing: () => storedUri(reference),
      interrupted: RESET,
    });
    try {
      const uri = await saving.finally(() => entry.producers--);
      if (isCurrent() && !entry.snapshot.uri) show(reference, entry, { uri, error: null });
      outcome.resolve(uri);
      return uri;
    } catch (error) {
      if (entry.snapshot.uri) return entry.snapshot.uri;
      if (isCurrent() && entry.producers === 0) {
        entry.outcome = undefined;
        outcome.reject(error);
        show(reference, entry, { uri: "", error });
      }
      throw error;
    }
  }

  const download = (accessToken: string, reference: string): WriteImage => {
    return async (partial, signal) => {
      if (!accessToken.trim()) throw new Error("image_cache_credentials_missing");
      const address = buildContentURL(resource, { [referenceParameter]: reference });
      const status = await inTurn(() => downloadContent(address, { accessToken, to: partial, signal }));
      if (status < 200 || status > 299) throw new Error("image_cache_download_failed");
    };
  };

  const getSnapshot = (reference: string): ImageCacheSnapshot =>
    reference.trim() ? entryFor(reference.trim()).snapshot : EMPTY;

  return {
    getSnapshot,
    getURI: (reference: string) => getSnapshot(reference).uri,

    /** Calls the listener whenever the reference's snapshot changes. */
    subscribe(reference: string, listener: () => void): () => void {
      const key = reference.trim();
      const mine = listeners.get(key) ?? new Set();
      listeners.set(key, mine.add(listener));
      return () => {
        mine.delete(listener);
        if (mine.size === 0 && listeners.get(key) === mine) listeners.delete(key);
      };
    },

    /** Gives the image's file and downloads it when it isn't on the device. */
    async materialize(accessToken: string, reference: string): Promise<string> {
      const key = reference.trim();
      if (!key) return "";
      const entry = entryFor(key);
      if (entry.snapshot.uri) return entry.snapshot.uri;
      const outcome = (entry.outcome ??= createOutcome());
      // Callers get the failure through `outcome`.
      if (entry.producers === 0) produce(key, entry, download(accessToken, key)).catch(() => undefined);
      return outcome.promise;
    },

    /** Keeps an image that was just uploaded under its new reference, so that it shows without a download. */
    async storeDraft(reference: string, draft: { content: Uint8Array }): Promise<void> {
      const key = reference.trim();
      if (!key || entryFor(key).snapshot.uri) return;
      await produce(key, entryFor(key), (partial) => files.writeBytes(partial, draft.content));
    },

    async reset(): Promise<void> {
      const dropped = [...entries.values()];
      entries.clear();
      const cleared = folder.clear();
      for (const entry of dropped) entry.outcome?.reject(new Error(RESET));
      for (const reference of [...listeners.keys()]) notify(reference);
      await cleared;
    },
  };
}

function createOutcome(): Outcome {
  let settle: Omit<Outcome, "promise">;
  const promise = new Promise<string>((resolve, reject) => (settle = { resolve, reject }));
  // Avoids an unhandled rejection if no caller is waiting. A draft's failure reaches its own caller.
  promise.catch(() => undefined);
  return { promise, ...settle! };
}

/** Tells the type from the first bytes, because the name that the server or the picker gave may be wrong. */
async function imageExtension(uri: string): Promise<string> {
  const start = String.fromCharCode(...(await files.readBytes(uri, { length: 4 })));
  if (start.startsWith("GIF")) return "gif";
  return start === "\x89PNG" ? "png" : "jpg";
}

export const beingAvatarCache = createImageCache({ resource: "being-avatars", referenceParameter: "avatar_ref" });
export const userAvatarCache = createImageCache({ resource: "user-avatars", referenceParameter: "avatar_ref" });

/**
 * Android opens at most five connections to one server. Stickers use four, which leaves one for a photo that the user
 * opens.
 */
const stickers = { referenceParameter: "sticker_id", inTurn: createLimit(4) };
export const phoneStickerCache = createImageCache({ resource: "phone-stickers", ...stickers });
export const beingStickerCache = createImageCache({ resource: "being-stickers", ...stickers });

export const beingChatBackgroundCache = createImageCache({
  resource: "being-chat-backgrounds",
  referenceParameter: "background_ref",
});

export const {
  getURI: getCachedBeingAvatarURI,
  materialize: materializeBeingAvatar,
  storeDraft: storeBeingAvatarDraft,
  reset: resetBeingAvatarStore,
} = beingAvatarCache;
export const {
  getURI: getCachedUserAvatarURI,
  materialize: materializeUserAvatar,
  storeDraft: storeUserAvatarDraft,
  reset: resetUserAvatarStore,
} = userAvatarCache;
export const {
  getURI: getCachedBeingChatBackgroundURI,
  materialize: materializeBeingChatBackground,
  storeDraft: storeBeingChatBackgroundDraft,
  reset: resetBeingChatBackgroundStore,
} = beingChatBackgroundCache;
