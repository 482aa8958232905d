import { textOfFailure } from "@/core/shared/text";
import {
  getCachedLocalAttachmentURI,
  getCachedLocalImagePreview,
  materializeLocalAttachment,
  materializeLocalImagePreview,
} from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { containScale, scaled, type Size } from "@/ui/media/placement";

/** The current source of an attachment's image. */
export type AttachmentImage = {
  /** Address of the whole image on the device, or "". */
  full: string;
  /** Address of the image that the message shows, or "". */
  preview: string;
  size: Size;
  /** True if the device has no usable file. The image is then loaded from the server. */
  remote: boolean;
  failed: boolean;
};

const UNKNOWN_SIZE = { width: 240, height: 150 };

/** Moving pictures stand still in their previews. */
const losesAsPreview = ({ mime_type }: ChatAttachment) => /^image\/(apng|webp|gif)$/i.test(mime_type);

/** The image as far as the device knows it without waiting, so that a message can show it in its first frame. */
export function storedImage(attachment: ChatAttachment): AttachmentImage {
  const full = attachment.local_uri?.trim() || getCachedLocalAttachmentURI(attachment);
  const stored = getCachedLocalImagePreview(attachment.client_attachment_id);
  const size = stored ? { width: stored.width, height: stored.height } : UNKNOWN_SIZE;
  const small = stored?.uri ?? "";
  const preview = losesAsPreview(attachment) ? full || small : small || full;
  return { full, preview, size, remote: false, failed: false };
}

/** Downloads the image if the device doesn't have it, and makes its preview. Calls `change` after each step. */
export async function resolveImage(
  attachment: ChatAttachment,
  accessToken: string,
  change: (step: Partial<AttachmentImage>) => void,
): Promise<void> {
  let { full } = storedImage(attachment);
  if (!full) {
    if (!accessToken) return;
    try {
      full = await materializeLocalAttachment(accessToken, attachment);
      change({ full, preview: full });
    } catch {
      return change({ full: "", preview: "", remote: true });
    }
  }
  try {
    const { uri, width, height } = await materializeLocalImagePreview(full, attachment);
    change({ preview: losesAsPreview(attachment) ? full : uri, size: { width, height } });
  } catch (failure) {
    const { id: attachmentId, client_attachment_id: clientAttachmentId, mime_type: mimeType } = attachment;
    const error = textOfFailure(failure);
    const details = { attachmentId, clientAttachmentId, mimeType, error };
    console.warn("[companion attachment] image preview generation failed", details);
  }
}

/** The next source to try after the shown one failed. */
export function afterImageFailure(image: AttachmentImage): AttachmentImage {
  if (image.full && image.preview !== image.full) return { ...image, preview: image.full };
  if (image.full) return { ...image, full: "", preview: "", remote: true };
  return { ...image, failed: true };
}

/** Small images grow to the box as well. */
export function imageBox(image: Size, windowWidth: number): Size {
  const box = { width: Math.min(240, windowWidth * 0.82 - 32), height: 320 };
  return scaled(image, containScale(image, box));
}
