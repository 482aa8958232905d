import { buildCompanionRPCBaseURL, buildContentURL } from "@/core/rpc/serverAddress";
import { createLimit } from "@/core/shared/async";
import { createSharedWork } from "@/core/shared/sharedWork";
import { sha256 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { downloadContent } from "./downloadContent";
import {
  adoptBlob,
  blobFile,
  historyThumbnail,
  imageHash,
  imageScope,
  replaceFile,
  resetBlobs,
  retainBlob,
} from "./imageBlobs";

/** An image of a skin or of a design conversation, as the server names it. */
export interface SkinMediaRef {
  mediaRef: string;
  contentSha256: string;
  width: number;
  height: number;
  /** The key under which earlier versions kept the same image. */
  legacyKey?: string;
}

interface SkinMediaFile {
  uri: string;
  thumbnailURI: string;
}

export interface SkinMediaLease {
  promise: Promise<SkinMediaFile>;
  release(): void;
  /** Deletes an image that can't be shown, so that the next lease downloads it again. */
  invalidate(): Promise<void>;
}

type MediaInput = { accountId: string; accessToken: string; media: SkinMediaRef };

const cancelled = () => new Error("skin_media_cancelled");
const downloads = createSharedWork(cancelled);
const limited = createLimit(2);
const running = new Set<Promise<unknown>>();
let lastReset = Promise.resolve();
let partialFiles = 0;

const historyFolder = files.join(files.documents, "skin-previews", "history");
const historyFile = async (key: string) => files.join(historyFolder, `${await imageScope(key)}.image`);
/** Names the account across servers, because two servers may use the same id. */
export const scopeText = (accountId: string): string => JSON.stringify([buildCompanionRPCBaseURL(), accountId]);
const earlierFolder = (scope: string) => files.join(files.documents, "skin-history-media-v1", scope);

function requireRunning(signal: AbortSignal): void {
  if (signal.aborted) throw cancelled();
}

/** Everyone who shows the same image shares one download. It is cancelled once all of them have released it. */
export function acquireSkinMedia({ accountId, accessToken, media }: MediaInput): SkinMediaLease {
  const leave = new AbortController();
  const promise = downloads.join(JSON.stringify([scopeText(accountId), media.contentSha256]), leave.signal, (signal) =>
    limited(async () => {
      await lastReset;
      requireRunning(signal);
      const load = loadMedia({ accountId, accessToken, media }, signal);
      running.add(load);
      return load.finally(() => running.delete(load));
    }),
  );
  // Avoids an unhandled rejection if the caller only releases the image.
  promise.catch(() => undefined);
  return {
    promise,
    release: () => leave.abort(),
    async invalidate() {
      const image = blobFile({ scope: await imageScope(scopeText(accountId)), hash: media.contentSha256 });
      const legacy = media.legacyKey ? [`${await historyFile(media.legacyKey)}.thumb.png`] : [];
      for (const uri of [image, `${image}.thumb.png`, ...legacy]) await files.delete(uri);
    },
  };
}

/** Takes over a file that an earlier version of the app stored, if its content has the expected hash. */
async function adoptEarlier(ref: { scope: string; hash: string }, file: string): Promise<void> {
  if ((await files.info(file)) && (await imageHash(await files.readBytes(file))) === ref.hash)
    await adoptBlob(ref, file);
}

async function loadMedia({ accountId, accessToken, media }: MediaInput, signal: AbortSignal): Promise<SkinMediaFile> {
  const { mediaRef, contentSha256, legacyKey } = media;
  const missing = () => new Error("skin_media_identity_missing");
  if (!accountId || !mediaRef || !contentSha256) throw missing();
  const scope = await imageScope(scopeText(accountId));
  const ref = { scope, hash: contentSha256 };
  const image = blobFile(ref);
  await retainBlob(ref, "history");
  const key = await imageScope(JSON.stringify([buildCompanionRPCBaseURL(), accountId, mediaRef, contentSha256]));
  await adoptEarlier(ref, files.join(earlierFolder(scope), `${key}.image`));
  if (legacyKey) await adoptEarlier(ref, await historyFile(legacyKey)).catch(() => undefined);
  requireRunning(signal);

  if (!(await files.info(image))?.size) {
    // Only a download needs a token: images on the device are shown even before the user has signed in.
    if (!accessToken.trim()) throw missing();
    const partial = files.join(earlierFolder(scope), `${key}-${++partialFiles}.part`);
    const address = buildContentURL("message-attachments", { attachment_id: mediaRef, version: contentSha256 });
    try {
      const status = await downloadContent(address, { accessToken, to: partial, signal }).catch(() => 0);
      requireRunning(signal);
      if (status < 200 || status > 299) throw new Error("skin_media_download_failed");
      const bytes = await files.readBytes(partial);
      if (bytes.length === 0) throw new Error("skin_media_size_mismatch");
      if ((await sha256(bytes)) !== contentSha256) throw new Error("skin_media_hash_mismatch");
      await adoptBlob(ref, partial);
    } finally {
      await files.delete(partial);
    }
  }
  requireRunning(signal);
  return { uri: image, thumbnailURI: await historyThumbnail(image) };
}

/** Ends every download; with an account, its images are deleted too. Later downloads wait until that is done. */
export function resetSkinMediaStore(accountId?: string): Promise<void> {
  downloads.abortAll();
  const ending = [...running];
  lastReset = lastReset
    .then(async () => {
      await Promise.allSettled(ending);
      if (!accountId) return;
      const scope = await imageScope(scopeText(accountId));
      await files.delete(`${earlierFolder(scope)}/`);
      await resetBlobs(scope);
    })
    .catch((failure: unknown) => console.warn("[skin media] reset failed", failure));
  return lastReset;
}

/** Keeps an image that the server sent inside a conversation. */
export async function historyImage(key: string, _mimeType: string, bytes: Uint8Array): Promise<string> {
  const uri = await historyFile(key);
  if (!(await files.info(uri))) await replaceFile(uri, bytes);
  return uri;
}
