/*
 * Draws a message's attachments in the order given, images with one preview and everything else
 * with another, keyed by attachment id.
 */
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { FileAttachmentPreview } from "./FileAttachmentPreview";
import { ImageAttachmentPreview } from "./ImageAttachmentPreview";

type ChatMessageAttachmentsProps = {
  attachments: readonly ChatAttachment[];
  accessToken: string;
  /** Files are drawn by the user's skin. */
  uiEditable?: boolean;
};

export function ChatMessageAttachments({ attachments, accessToken, uiEditable }: ChatMessageAttachmentsProps) {
  return attachments.map((attachment) => {
    const shared = { attachment, accessToken };
    // MIME types ignore case, so "Image/PNG" is lowered first and counts as an image too.
    return attachment.mime_type.toLowerCase().startsWith("image/") ? (
      <ImageAttachmentPreview key={attachment.id} {...shared} />
    ) : (
      <FileAttachmentPreview key={attachment.id} {...shared} uiEditable={uiEditable} />
    );
  });
}
