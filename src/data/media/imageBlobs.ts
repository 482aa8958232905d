import { createSerialQueue } from "@/core/shared/async";
import { sha256 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { editImage } from "@/platform/images";

/** An image by account and content: both are SHA-256 digests. */
export interface ImageBlobRef {
  scope: string;
  hash: string;
}

const folder = files.join(files.documents, "skin-image-blobs-v1");
const DIGEST = /^[0-9a-f]{64}$/;
const THUMBNAIL_WIDTH = 600;
const THUMBNAIL = ".thumb.png";

// Several owners may keep and release one image at the same time, so changes to its files run one after another.
const inTurn = createSerialQueue();

export const imageScope = (text: string): Promise<string> => sha256(new TextEncoder().encode(text));
export const imageHash = (bytes: Uint8Array): Promise<string> => sha256(bytes);

export function blobFile({ scope, hash }: ImageBlobRef): string {
  if (!DIGEST.test(scope) || !DIGEST.test(hash)) throw new Error("skin_image_identity_invalid");
  return files.join(folder, scope, `${hash}.image`);
}

const ownersFile = (ref: ImageBlobRef) => `${blobFile(ref)}.json`;

async function readOwners(ref: ImageBlobRef): Promise<string[]> {
  if (!(await files.info(ownersFile(ref)))) return [];
  const owners: unknown = JSON.parse(await files.readText(ownersFile(ref)));
  if (Array.isArray(owners) && owners.every((owner) => typeof owner === "string")) return owners;
  throw new Error("skin_image_index_invalid");
}

/** Readers find either the old content or the new, never half of it. */
export async function replaceFile(uri: string, content: string | Uint8Array): Promise<void> {
  const partial = `${uri}.part`;
  if (typeof content === "string") await files.writeText(partial, content);
  else await files.writeBytes(partial, content);
  await files.move(partial, uri);
}

const hasContent = async (uri: string) => Boolean((await files.info(uri))?.size);

/** Keeps the image until every owner has released it. */
export const retainBlob = (ref: ImageBlobRef, owner: string): Promise<void> =>
  inTurn(blobFile(ref), async () => {
    const owners = await readOwners(ref);
    if (!owners.includes(owner)) await replaceFile(ownersFile(ref), JSON.stringify([...owners, owner]));
  });

/** Never fails: an image that stays on the device too long does no harm. */
export async function releaseBlob(ref: ImageBlobRef, owner: string): Promise<void> {
  const release = async () => {
    const owners = (await readOwners(ref)).filter((other) => other !== owner);
    if (owners.length > 0) return replaceFile(ownersFile(ref), JSON.stringify(owners));
    const image = blobFile(ref);
    for (const uri of [image, image + THUMBNAIL, ownersFile(ref)]) await files.delete(uri);
  };
  try {
    await inTurn(blobFile(ref), release);
  } catch {
    // Either deleting has failed, or the reference names no valid image. Neither matters to the caller.
  }
}

export const storeBlob = (ref: ImageBlobRef, bytes: Uint8Array): Promise<string> =>
  inTurn(blobFile(ref), async () => {
    const image = blobFile(ref);
    if (!(await hasContent(image))) await replaceFile(image, bytes);
    return image;
  });

/** Moves a file that is there already into the image's place, with its thumbnail. */
export const adoptBlob = (ref: ImageBlobRef, file: string): Promise<void> =>
  inTurn(blobFile(ref), async () => {
    const image = blobFile(ref);
    for (const [from, to] of [
      [file, image],
      [file + THUMBNAIL, image + THUMBNAIL],
    ] as const) {
      if (from === to || !(await files.info(from))) continue;
      if (await hasContent(to)) await files.delete(from);
      else await files.move(from, to);
    }
  });

export const resetBlobs = (scope: string): Promise<void> => files.delete(`${files.join(folder, scope)}/`);

/** A copy for lists, at most 600 wide; the picture itself when it isn't wider or can't be read. */
export async function historyThumbnail(uri: string): Promise<string> {
  const thumbnail = uri + THUMBNAIL;
  try {
    if (await hasContent(thumbnail)) return thumbnail;
    return await editImage(uri, async (image) => {
      if (image.width <= THUMBNAIL_WIDTH) return uri;
      await image.resize({ width: THUMBNAIL_WIDTH });
      const encoded = await image.save({ mimeType: "image/png" });
      await files.copy(encoded, `${thumbnail}.part`);
      await files.move(`${thumbnail}.part`, thumbnail);
      return thumbnail;
    });
  } catch {
    return uri;
  }
}
