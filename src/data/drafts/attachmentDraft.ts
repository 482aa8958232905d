import { fromBase64, toBase64 } from "@/platform/crypto";
import { files } from "@/platform/files";

/** An attachment as picked or recorded, before it is sent. */
export interface ChatAttachmentDraft {
  clientAttachmentId: string;
  fileName: string;
  mimeType: string;
  size: number;
  /**
   * A recording in base64. Empty for a picked file, which is read from `uri` only when the message leaves: several large
   * photos held in memory would end the app.
   */
  content: string;
  uri: string;
  /** Voice recordings only. */
  durationMs?: number;
  /** The smaller copy of an image that the server receives in its place. */
  upload?: CompressedImageUpload;
}

export interface CompressedImageUpload {
  fileName: string;
  mimeType: string;
  size: number;
  /** In base64. */
  content: string;
}

/** The recording, if that is all there is: a voice message has no other files. */
export function voiceIn(attachments: ChatAttachmentDraft[]): ChatAttachmentDraft | undefined {
  return attachments.length === 1 ? attachments.find(({ durationMs }) => durationMs) : undefined;
}

/** The file to upload, in the form that calls to the server take. Fails if the file can't be read. */
export async function uploadOf({ uri, upload, ...picked }: ChatAttachmentDraft) {
  const { fileName, mimeType, content } = upload ?? picked;
  return { fileName, mimeType, content: content ? fromBase64(content) : new Uint8Array(await files.readBytes(uri)) };
}

/** The attachments in the form in which a chat message carries them to the server; fails when a file can't be read. */
export async function attachmentsForEvent(drafts: readonly ChatAttachmentDraft[]) {
  const attachments = [];
  for (const draft of drafts) {
    const { fileName, mimeType, content } = draft.upload ?? draft;
    attachments.push({
      client_attachment_id: draft.clientAttachmentId,
      ...(draft.durationMs && { duration_ms: draft.durationMs }),
      file_name: fileName,
      mime_type: mimeType,
      content: content || toBase64(await files.readBytes(draft.uri)),
    });
  }
  return attachments;
}
