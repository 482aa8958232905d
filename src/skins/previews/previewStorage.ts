/*
 * Keeps rendered skin pictures on disk: for each slot a JSON record that pairs a fingerprint with
 * an image blob, and an index that holds a list of fingerprints under a key. Reading a record or
 * an index answers undefined instead of throwing, so a missing or damaged file counts as a miss.
 * `write` goes through `read` first and stores bytes only if the slot doesn't show the fingerprint
 * already. Writers of one slot are told apart through `writers`, so that one overtaken while it
 * prepares gives up before storing.
 */
import { parseRecord, textOf } from "@/core/shared/json";
import {
  adoptBlob,
  blobFile,
  imageHash,
  imageScope,
  releaseBlob,
  replaceFile,
  retainBlob,
  storeBlob,
  type ImageBlobRef,
} from "@/data/media/imageBlobs";
import { fromBase64, toBase64 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { cancelled, type PreviewImage } from "./renderQueue";

const folder = files.join(files.documents, "skin-previews");
const indexFile = (slot: string) => files.join(folder, `${slot}-source.json`);
const latestFile = (slot: string) => files.join(folder, `${slot}.json`);

/** Earlier versions kept the picture itself beside its record, which then names no blob. */
type LatestRecord = { fingerprint: string; blob?: ImageBlobRef };
const earlierPicture = (slot: string, fingerprint: string) => files.join(folder, `${slot}-${fingerprint}.png`);

async function readRecord(slot: string): Promise<LatestRecord | undefined> {
  try {
    const record = parseRecord(await files.readText(latestFile(slot)));
    const fingerprint = textOf(record?.fingerprint);
    // The fingerprint becomes part of a file name in `earlierPicture`, so an empty one, or one
    // with slashes or dots, voids the whole record.
    return /^[\w-]+$/.test(fingerprint) ? { fingerprint, blob: record?.blob as ImageBlobRef | undefined } : undefined;
  } catch {
    return undefined;
  }
}

const pictureOf = (slot: string, { fingerprint, blob }: LatestRecord) =>
  blob ? blobFile(blob) : earlierPicture(slot, fingerprint);

/** A PNG tells its size in its first chunk. */
function pngSize(bytes: Uint8Array): { width: number; height: number } {
  // Eight bytes of signature, four of chunk length and four of chunk type put the width at 16 and
  // the height at 20, both big-endian, as DataView reads by default. Hence the 24 bytes in
  // `readSize`. `byteOffset` matters when the array is a window into a larger buffer.
  const header = new DataView(bytes.buffer, bytes.byteOffset);
  return { width: header.getUint32(16), height: header.getUint32(20) };
}

/** The newest writer of each slot. */
const writers = new Map<string, object>();

/** Pictures of skins by slot: each slot keeps its latest, with the fingerprint of what it shows. */
export const skinPreviewStorage = {
  async readImage(uri: string): Promise<PreviewImage> {
    const bytes = await files.readBytes(uri);
    return { data: toBase64(bytes), mimeType: "image/png", ...pngSize(bytes) };
  },
  readSize: async (uri: string) => pngSize(await files.readBytes(uri, { length: 24 })),

  async readIndex(slot: string, key: string): Promise<string[] | undefined> {
    try {
      const index = parseRecord(await files.readText(indexFile(slot)));
      const fingerprints = index?.key === key && index.fingerprints;
      const isList = Array.isArray(fingerprints) && fingerprints.every((one) => typeof one === "string");
      return isList ? (fingerprints as string[]) : undefined;
    } catch {
      return undefined;
    }
  },
  writeIndex: (slot: string, key: string, fingerprints: string[]): Promise<void> =>
    replaceFile(indexFile(slot), JSON.stringify({ key, fingerprints })),

  async readLatest(slot: string): Promise<{ uri: string; fingerprint: string } | undefined> {
    const record = await readRecord(slot);
    if (!record) return undefined;
    try {
      const uri = pictureOf(slot, record);
      return (await files.info(uri)) ? { uri, fingerprint: record.fingerprint } : undefined;
    } catch {
      return undefined;
    }
  },

  /** The slot's picture, if it has this fingerprint. */
  async read(slot: string, fingerprint: string, scope: string, signal?: AbortSignal): Promise<string | undefined> {
    if (signal?.aborted) throw cancelled();
    const latest = await this.readLatest(slot);
    if (latest?.fingerprint !== fingerprint) return undefined;
    const record = await readRecord(slot);
    if (record?.blob) return latest.uri;
    const bytes = await files.readBytes(latest.uri);
    const blob = { scope: await imageScope(scope), hash: await imageHash(bytes) };
    if (signal?.aborted) throw cancelled();
    // A write may have replaced the record during the hashing; going on would put this older
    // picture back over the newer one.
    if ((await readRecord(slot))?.fingerprint !== fingerprint) return undefined;
    await retainBlob(blob, slot);
    const uri = await storeBlob(blob, bytes);
    await replaceFile(latestFile(slot), JSON.stringify({ fingerprint, blob }));
    await adoptBlob(blob, latest.uri);
    return uri;
  },

  async write(slot: string, fingerprint: string, data: string, scope: string, signal?: AbortSignal): Promise<string> {
    const writer = {};
    writers.set(slot, writer);
    try {
      const known = await this.read(slot, fingerprint, scope, signal);
      if (known) return known;
      const bytes = fromBase64(data);
      const blob = { scope: await imageScope(scope), hash: await imageHash(bytes) };
      // If B starts while A is still hashing, B's token has replaced A's, and A stops here with
      // the slot's record untouched.
      if (writers.get(slot) !== writer || signal?.aborted) throw cancelled();
      const before = await readRecord(slot);
      await retainBlob(blob, slot);
      const uri = await storeBlob(blob, bytes);
      await replaceFile(latestFile(slot), JSON.stringify({ fingerprint, blob }));
      // A new fingerprint can still come with identical bytes and so the same hash; releasing then
      // would give up the blob that the new record names.
      if (before?.blob && before.blob.hash !== blob.hash) await releaseBlob(before.blob, slot);
      // The record already points to the blob, so a failed deletion doesn't spoil the write.
      if (before && !before.blob) await files.delete(earlierPicture(slot, before.fingerprint)).catch(() => undefined);
      return uri;
    } finally {
      // An overtaken writer must leave the newer one's token in place, or that one would take
      // itself for cancelled.
      if (writers.get(slot) === writer) writers.delete(slot);
    }
  },
};
