import type { ChatAttachment } from "@/data/projections/chatMessage";
import { isImageType } from "@/ui/pickers/uploadLimits";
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
    return isImageType(attachment.mime_type) ? (
      <ImageAttachmentPreview key={attachment.id} {...shared} />
    ) : (
      <FileAttachmentPreview key={attachment.id} {...shared} uiEditable={uiEditable} />
    );
  });
}
