/*
 * Adds, deletes and copies stickers, either a being's or the user's own. A sticker has two halves
 * under one id: a record in the ledger, which devices sync, and the image in the account's files.
 * Adding and copying both end in addSticker, and each call answers with the ledger revision that
 * the device needs to reach.
 */
import { Code } from "@connectrpc/connect";
import type { Account } from "../account";
import { refusal, type Feature } from "../feature";
import { requireBeing } from "./beings";

const TYPES = ["image/png", "image/jpeg", "image/gif"];

/** A being's stickers, or without one the user's own. */
const collectionOf = (beingId: string) => (beingId ? "being_stickers" : "phone_stickers");

/** The device chooses the id, and the same id twice is the same sticker. */
export function addSticker(
  account: Account,
  beingId: string,
  id: string,
  mimeType: string,
  content: Uint8Array,
): bigint {
  const record = { id, being_id: beingId, mime_type: mimeType, created_at: Date.now() };
  account.files.set(id, { mimeType, content });
  // A repeated id adds no second record, and the current revision already covers the first.
  if (account.ledger.find(collectionOf(beingId), id)) return BigInt(account.ledger.revision);
  return account.change((write) =>
    beingId ? write.put("being_stickers", record) : write.put("phone_stickers", record),
  );
}

export const stickers: Feature = {
  calls: {
    addPhoneSticker({ beingId, stickerId, mimeType, content }, { account }) {
      if (beingId) requireBeing(account, beingId);
      if (!stickerId || !TYPES.includes(mimeType) || content.length === 0) throw refusal("sticker_invalid");
      return { stickerId, requiredRevision: addSticker(account, beingId, stickerId, mimeType, content) };
    },
    deletePhoneSticker({ beingId, stickerId }, { account }) {
      return { requiredRevision: account.change((write) => write.remove(collectionOf(beingId), stickerId)) };
    },
    copyBeingStickers({ beingId, sourceBeingId, stickerIds, requestId }, { server, account }) {
      requireBeing(account, beingId);
      return account.once(requestId, () => {
        for (const id of stickerIds) {
          const sticker = account.ledger.find("being_stickers", id);
          const file = account.files.get(id);
          // The sticker must belong to the named source being, and its image must be there too.
          if (sticker?.being_id !== sourceBeingId || !file) throw refusal("sticker_not_found", Code.NotFound);
          // The copy needs a new id: under the old one addSticker would find the existing record
          // and add nothing for the target being.
          addSticker(account, beingId, `sticker-${server.newId()}`, file.mimeType, file.content);
        }
        return { requiredRevision: BigInt(account.ledger.revision) };
      });
    },
  },
};
