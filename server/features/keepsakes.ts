import { clone, create, type MessageInitShape } from "@bufbuild/protobuf";
import { Code } from "@connectrpc/connect";
import {
  ChatKeepsakeSchema,
  KeepsakeMaterialSchema,
  type ChatKeepsake,
  type KeepsakeMaterial,
  type KeepsakeReference,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import type { AttachmentRecord } from "../records";
import { requireBeing } from "./beings";
import { changeGrowth } from "./growth";
import { payloadOf, phoneMessagesOf } from "./phone/records";

const PAGE = 30;
const WORKS_PAGE = 20;
const MAX_MATERIALS = 50;
/** The layout of messages that were kept by forwarding them, without a design of their own. */
const FORWARDED = "forward-default";

const worksOf = keptWith((_account: Account) => new Map<string, ChatKeepsake>());

type Source = { material: KeepsakeMaterial; images: AttachmentRecord[] };
type Reference = Pick<KeepsakeReference, "source" | "messageId" | "replyIndex">;

const keyOf = ({ source, messageId, replyIndex }: Reference) => `${source} ${messageId} ${replyIndex}`;

/** Further bubbles of one answer have the first bubble's id with their position after it. */
function phoneReference(id: string): Reference {
  if (id.startsWith("phone-image:")) {
    return { source: "phone_image", messageId: id.slice("phone-image:".length), replyIndex: 0 };
  }
  const [messageId = "", position = "1"] = id.split(":reply:");
  return { source: "phone", messageId, replyIndex: Number(position) - 1 };
}

/** Everything that was said between the user and a being, oldest first. */
function sourcesOf(account: Account, beingId: string): Source[] {
  const names = { user: account.user.preferred_name ?? "", assistant: requireBeing(account, beingId).name };
  const source = (
    reference: Reference,
    { role, text, created_at }: { role: "user" | "assistant"; text: string; created_at: number },
    attachments: AttachmentRecord[],
  ): Source => ({
    material: create(KeepsakeMaterialSchema, {
      reference,
      role,
      text,
      actorName: names[role],
      createdAt: BigInt(created_at),
    }),
    images: attachments.filter(({ mime_type }) => mime_type.startsWith("image/")),
  });
  const chats = account.ledger
    .all("messages")
    .filter((message) => message.being_id === beingId)
    .map((message) =>
      source(
        { source: "chat", messageId: message.id, replyIndex: 0 },
        message,
        JSON.parse(message.attachments_json || "[]") as AttachmentRecord[],
      ),
    );
  const phone = phoneMessagesOf(account, beingId)
    .filter((message) => !payloadOf(message).withdrawn && /^(text|image)_message$/.test(message.kind))
    .map((message) => {
      const { attachment } = payloadOf(message);
      return source(phoneReference(message.id), message, attachment ? [attachment as unknown as AttachmentRecord] : []);
    });
  return [...chats, ...phone]
    .filter(({ material, images }) => material.text.trim() !== "" || images.length > 0)
    .sort((one, other) => Number(one.material.createdAt - other.material.createdAt));
}

/** In the order asked for; what is no longer there is left out. */
function findSources(account: Account, beingId: string, references: Reference[]): Source[] {
  const known = new Map(sourcesOf(account, beingId).map((source) => [keyOf(source.material.reference!), source]));
  return references.flatMap((reference) => known.get(keyOf(reference)) ?? []);
}

function requireWork(account: Account, id: string): ChatKeepsake {
  const work = worksOf(account).get(id);
  if (!work) throw refusal("growth.workNotFound", Code.NotFound);
  return work;
}

function store(server: Companion, account: Account, values: MessageInitShape<typeof ChatKeepsakeSchema>): ChatKeepsake {
  const work = create(ChatKeepsakeSchema, { ...values, savedAt: BigInt(Date.now()) });
  worksOf(account).set(work.id, work);
  changeGrowth(server, account, {});
  return clone(ChatKeepsakeSchema, work);
}

export const keepsakes: Feature = {
  calls: {
    listChatKeepsakes({ cursor }, { account }) {
      const works = [...worksOf(account).values()].sort((one, other) => Number(other.savedAt - one.savedAt));
      const from = Number(cursor) || 0;
      const end = from + WORKS_PAGE;
      return { works: works.slice(from, end), nextCursor: end < works.length ? String(end) : "" };
    },
    getChatKeepsake: ({ id }, { account }) => requireWork(account, id),
    saveChatKeepsake({ work, references, saveCopy }, { server, account }) {
      if (!work) throw refusal("growth.workNotFound", Code.NotFound);
      if (references.length > MAX_MATERIALS) throw refusal("growth.materialLimit");
      const stored = work.id ? requireWork(account, work.id) : undefined;
      if (stored && !saveCopy && stored.revision !== work.revision) {
        throw refusal("growth.workChanged", Code.Aborted);
      }
      // Messages that the work already holds stay in it, even if they were deleted from the conversation.
      const held = new Map(stored?.materials.map((material) => [keyOf(material.reference!), material]));
      const found = findSources(account, work.beingId, references);
      for (const { material } of found) held.set(keyOf(material.reference!), material);
      return store(server, account, {
        ...work,
        id: stored && !saveCopy ? stored.id : server.newId(),
        revision: saveCopy ? 1n : (stored?.revision ?? 0n) + 1n,
        materials: references.flatMap((reference) => held.get(keyOf(reference)) ?? []),
      });
    },
    deleteChatKeepsake({ id, revision }, { server, account }) {
      if (requireWork(account, id).revision !== revision) throw refusal("growth.workChanged", Code.Aborted);
      worksOf(account).delete(id);
      changeGrowth(server, account, {});
      return {};
    },
    listKeepsakeMaterials({ beingId, references, before, offset, from, until }, { account }) {
      if (references.length > 0) {
        return { materials: findSources(account, beingId, references).map(({ material }) => material) };
      }
      // Messages that arrive while the user leafs through the pages must not move them.
      const end = before || BigInt(Date.now() + 1);
      const materials = sourcesOf(account, beingId)
        .map(({ material }) => material)
        .filter(({ text, createdAt }) => text && createdAt < end && createdAt >= from && (!until || createdAt <= until))
        .reverse();
      const nextOffset = offset + PAGE;
      return {
        materials: materials.slice(offset, nextOffset),
        before: end,
        nextOffset,
        hasMore: nextOffset < materials.length,
      };
    },
    prepareKeepsakeShare({ beingId, references, savedWorkId }, { account }) {
      const work = savedWorkId ? requireWork(account, savedWorkId) : undefined;
      const asked = work ? work.materials.map(({ reference }) => reference!) : references;
      const found = new Map(
        findSources(account, beingId, asked).map((source) => [keyOf(source.material.reference!), source]),
      );
      const materials = work?.materials ?? [...found.values()].map(({ material }) => material);
      if (materials.length === 0) throw refusal("growth.sourceGone", Code.NotFound);
      return {
        userAvatarRef: account.user.avatar_ref ?? "",
        beingAvatarRef: requireBeing(account, beingId).avatar_ref ?? "",
        materials,
        images: materials.map(({ reference }) => ({
          attachments: (found.get(keyOf(reference!))?.images ?? []).map((image) => ({
            id: image.id,
            clientAttachmentId: image.client_attachment_id,
            fileName: image.file_name,
            mimeType: image.mime_type,
            size: BigInt(image.size),
            contentSha256: image.content_sha256,
          })),
        })),
      };
    },
    async saveForwardedMessages({ id, beingId, references }, { server, account }) {
      await account.once(id, () => {
        const materials = findSources(account, beingId, references).map(({ material }) => material);
        if (materials.length === 0) throw refusal("growth.sourceGone", Code.NotFound);
        return store(server, account, {
          id: server.newId(),
          revision: 1n,
          beingId,
          kind: "quote",
          status: "saved",
          title: requireBeing(account, beingId).name,
          layoutAssetKey: FORWARDED,
          materials,
        });
      });
      return {};
    },
  },
};
