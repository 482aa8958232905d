/** An attachment as picked or recorded, before it is sent. */
export interface ChatAttachmentDraft {
  clientAttachmentId: string;
  fileName: string;
  mimeType: string;
  size: number;
  /** The bytes in base64; empty until the message is sent when `uri` names a file that still holds them. */
  content: string;
  uri: string;
  /** Voice recordings only. */
  durationMs?: number;
  /** The smaller copy of an image that the server receives in its place. */
  upload?: { fileName: string; mimeType: string; content: string };
}

export function isVoiceDraft(draft: ChatAttachmentDraft): boolean {
  return Boolean(draft.durationMs);
}

/** The attachments in the form in which a chat message carries them to the server. */
export function attachmentsForEvent(drafts: readonly ChatAttachmentDraft[]) {
  return drafts.map((draft) => {
    const { fileName, mimeType, content } = draft.upload ?? draft;
    return {
      client_attachment_id: draft.clientAttachmentId,
      ...(draft.durationMs && { duration_ms: draft.durationMs }),
      file_name: fileName,
      mime_type: mimeType,
      content,
    };
  });
}
