/*
 * Keeps an account's images and hands them out for download. saveImage puts an upload into
 * account.files under a fresh reference, and the downloads below look up the same map by the
 * reference in their query.
 */
import type { ImageUpload } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../account";
import type { Companion } from "../companion";
import type { Feature } from "../feature";

type Upload = Pick<ImageUpload, "remove" | "mimeType" | "content">;

/** The image's reference after a request: a new one for a new image, none after a removal, else the one before. */
export function saveImage(server: Companion, account: Account, upload: Upload | undefined, before = ""): string {
  if (!upload) return before;
  if (upload.remove) return "";
  const reference = `image-${server.newId()}`;
  // This leaves the entry under the previous reference in place, so a download by that reference
  // still finds it.
  account.files.set(reference, upload);
  return reference;
}

const ownFile =
  (parameter: string): NonNullable<Feature["downloads"]>[string] =>
  (query, { account }) =>
    account.files.get(query.get(parameter) ?? "");

export const images: Feature = {
  downloads: {
    "being-avatars": ownFile("avatar_ref"),
    "user-avatars": ownFile("avatar_ref"),
    "being-chat-backgrounds": ownFile("background_ref"),
    "being-stickers": ownFile("sticker_id"),
    "phone-stickers": ownFile("sticker_id"),
    "message-attachments": ownFile("attachment_id"),
  },
};
