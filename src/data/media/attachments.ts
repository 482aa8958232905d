import { buildContentURL } from "@/core/rpc/serverAddress";
import { createSerialQueue, createSingleFlight } from "@/core/shared/async";
import { textOf } from "@/core/shared/json";
import { textOfFailure } from "@/core/shared/text";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { fromBase64, sha256 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { resizeImage } from "@/platform/images";
import { shareFile } from "@/platform/sharing";
import { downloadContent } from "./downloadContent";
import { createMediaFolder } from "./mediaFolder";

/** The file as the user picked it, when the server got a smaller copy of it. */
type OriginalAttachmentMetadata = Pick<ChatAttachment, "file_name" | "mime_type" | "size">;

interface ImagePreview {
  uri: string;
  width: number;
  height: number;
}

const PREVIEW = { width: 480, quality: 0.82 };
/** File systems take 255 bytes per name, and a character takes up to four. */
const MAX_NAME_CHARACTERS = 50;
const SOCIAL_PREFIX = "social:";
const RESET_DURING_PREVIEW = "attachment_store_reset_during_preview_generation";

const folder = createMediaFolder("message-attachments", { records: /^[\w-]+\.(original|preview)\.json$/ });
// One attachment's transfers, previews and deletion wait for each other.
const inTurn = createSerialQueue();
let once = createSingleFlight();
/**
 * Complete files by client attachment id. Needed because the server may give the sender's own file another name and
 * size.
 */
const knownFiles = new Map<string, string>();

const safeAttachmentID = (id: string) => id.replace(/[^\w-]/g, "_");
const safeFileName = (name: string) => name.replace(/[\\/:*?"<>|\0]/g, "_") || "attachment";

function attachmentFile(id: string, fileName: string): string {
  // The end of a long name stays, because it tells the type.
  return `${safeAttachmentID(id)}-${[...safeFileName(fileName)].slice(-MAX_NAME_CHARACTERS).join("")}`;
}

function companionFiles(id: string) {
  const safe = safeAttachmentID(id);
  return {
    original: `${safe}.original.json`,
    preview: `${safe}.preview.webp`,
    previewSize: `${safe}.preview.json`,
    /** Made by earlier versions. */
    oldPreview: `${safe}.preview.jpg`,
  };
}

function readOriginalAttachment(id: string): OriginalAttachmentMetadata | undefined {
  const record = folder.find(companionFiles(id).original)?.record;
  if (!record) return undefined;
  const original = {
    file_name: textOf(record.file_name),
    mime_type: textOf(record.mime_type),
    size: Number(record.size),
  };
  return folder.find(attachmentFile(id, original.file_name))?.size === original.size ? original : undefined;
}

/** Describes the file that the device has: the sender's original, if there is one, rather than the server's copy. */
export function getLocalAttachmentMetadata(attachment: ChatAttachment): OriginalAttachmentMetadata {
  return readOriginalAttachment(attachment.client_attachment_id) ?? attachment;
}

/** The address of the attachment's complete file, or "" when it isn't on the device. */
export function getCachedLocalAttachmentURI(attachment: ChatAttachment): string {
  const id = attachment.client_attachment_id;
  const known = knownFiles.get(id);
  if (known) return known;
  const { file_name, size } = getLocalAttachmentMetadata(attachment);
  const stored = folder.find(attachmentFile(id, file_name));
  if (!stored || (size > 0 && stored.size !== size)) return "";
  knownFiles.set(id, stored.uri);
  return stored.uri;
}

export function getCachedLocalImagePreview(clientAttachmentId: string): ImagePreview | null {
  const { preview, previewSize } = companionFiles(clientAttachmentId);
  const stored = folder.find(preview);
  const { width, height } = folder.find(previewSize)?.record ?? {};
  const isSize = (value: unknown): value is number => typeof value === "number" && value > 0;
  return stored && isSize(width) && isSize(height) ? { uri: stored.uri, width, height } : null;
}

/** Keeps a picked or recorded file, so that senders see their own attachments at once and never download them. */
export async function storeLocalAttachmentDraft(draft: ChatAttachmentDraft): Promise<void> {
  const { clientAttachmentId: id, fileName, mimeType } = draft;
  const interrupted = "attachment_store_reset_during_save";
  const name = attachmentFile(id, fileName);
  const write = async (partial: string) => {
    if (draft.uri) await files.copy(draft.uri, partial);
    else if (draft.durationMs && mimeType.startsWith("audio/")) {
      await files.writeBytes(partial, fromBase64(draft.content));
    } else throw new Error("attachment_draft_without_file");
    return name;
  };
  const existing = () => folder.find(name)?.uri ?? "";
  const uri = await folder.save({ stem: safeAttachmentID(id), write, existing, interrupted });
  if (draft.upload) {
    const original = { file_name: fileName, mime_type: mimeType, size: folder.find(name)?.size };
    await folder.saveRecord(companionFiles(id).original, original, interrupted);
  }
  knownFiles.set(id, uri);
}

/** Where the server keeps the attachment's file. */
export function attachmentAddress({ id }: Pick<ChatAttachment, "id">): string {
  return id.startsWith(SOCIAL_PREFIX)
    ? buildContentURL("social/attachments", { attachment_id: id.slice(SOCIAL_PREFIX.length) })
    : buildContentURL("message-attachments", { attachment_id: id });
}

/** Gives the address of the attachment's complete file and downloads it when it isn't on the device. */
export async function materializeLocalAttachment(accessToken: string, attachment: ChatAttachment): Promise<string> {
  const id = attachment.client_attachment_id;
  return (
    getCachedLocalAttachmentURI(attachment) ||
    once(`file ${id}`, () => inTurn(id, () => downloadLocalAttachment(accessToken, attachment)))
  );
}

async function downloadLocalAttachment(accessToken: string, attachment: ChatAttachment): Promise<string> {
  const { id, client_attachment_id, file_name, size, content_sha256 } = attachment;
  const write = async (partial: string, signal: AbortSignal) => {
    const status = await downloadContent(attachmentAddress(attachment), { accessToken, to: partial, signal });
    if (status < 200 || status > 299) throw new Error(`attachment_download_http_${status}`);
    const received = await files.info(partial);
    if (size > 0 && received?.size !== size) throw new Error("attachment_download_size_mismatch");
    const expectedHash = content_sha256.trim();
    if (expectedHash && (await sha256(await files.readBytes(partial))) !== expectedHash) {
      throw new Error("attachment_download_hash_mismatch");
    }
    return attachmentFile(client_attachment_id, file_name);
  };
  try {
    const uri = await folder.save({
      stem: safeAttachmentID(client_attachment_id),
      write,
      existing: () => getCachedLocalAttachmentURI(attachment),
      interrupted: "attachment_store_reset_during_download",
    });
    knownFiles.set(client_attachment_id, uri);
    return uri;
  } catch (error) {
    const reason = textOfFailure(error);
    console.warn("[companion attachment] download failed", { attachmentId: id, error: reason });
    throw new Error("attachment_download_failed");
  }
}

/** A small copy of an image attachment, so that lists needn't decode the full one. */
export async function materializeLocalImagePreview(source: string, attachment: ChatAttachment): Promise<ImagePreview> {
  const id = attachment.client_attachment_id;
  const stored = getCachedLocalImagePreview(id);
  return stored ?? once(`preview ${id}`, () => inTurn(id, () => buildImagePreview(source, id)));
}

async function buildImagePreview(source: string, id: string): Promise<ImagePreview> {
  await folder.loaded;
  const stored = getCachedLocalImagePreview(id);
  if (stored) return stored;
  const { preview, previewSize } = companionFiles(id);
  let size = { width: 0, height: 0 };
  const write = async (partial: string) => {
    size = await resizeImage(source, partial, PREVIEW);
    return preview;
  };
  const uri = await folder.save({ stem: safeAttachmentID(id), write, interrupted: RESET_DURING_PREVIEW });
  await folder.saveRecord(previewSize, size, RESET_DURING_PREVIEW);
  return { uri, ...size };
}

/** Offers the file to other apps. */
export async function openLocalAttachment(uri: string, attachment: ChatAttachment): Promise<void> {
  const shared = await shareFile(uri, { mimeType: attachment.mime_type, title: attachment.file_name });
  if (!shared) throw new Error("attachment_open_unavailable");
}

export async function deleteLocalAttachments(attachments: readonly ChatAttachment[]): Promise<void> {
  for (const { client_attachment_id: id, file_name } of attachments) {
    await inTurn(id, async () => {
      await folder.loaded;
      const original = readOriginalAttachment(id);
      knownFiles.delete(id);
      await folder.remove([
        ...(original ? [attachmentFile(id, original.file_name)] : []),
        attachmentFile(id, file_name),
        ...Object.values(companionFiles(id)),
      ]);
    });
  }
}

export function readLocalAttachmentBytes(uri: string): Promise<Uint8Array> {
  return files.readBytes(uri);
}

/** Deletes every file, including recordings that haven't been sent, which are in the same folder. */
export function resetLocalAttachmentStore(): Promise<void> {
  knownFiles.clear();
  once = createSingleFlight();
  return folder.clear();
}
