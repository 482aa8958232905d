/*
 * Draws a message's attachments in their given order, choosing for each by its MIME type between
 * an image preview and a file preview.
 */
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { isImageType } from "@/ui/pickers/uploadLimits";
import { FileAttachmentPreview } from "./FileAttachmentPreview";
import { ImageAttachmentPreview } from "./ImageAttachmentPreview";

type ChatMessageAttachmentsProps = {
  attachments: readonly ChatAttachment[];
  /** Whether the user's skin may draw files. */
  uiEditable?: boolean;
};

/**
 * An empty list renders nothing. `uiEditable` goes to file previews only; an image preview is
 * drawn without it.
 */
export function ChatMessageAttachments({ attachments, uiEditable }: ChatMessageAttachmentsProps) {
  return attachments.map((attachment) =>
    isImageType(attachment.mime_type) ? (
      <ImageAttachmentPreview key={attachment.id} attachment={attachment} />
    ) : (
      <FileAttachmentPreview key={attachment.id} attachment={attachment} uiEditable={uiEditable} />
    ),
  );
}
