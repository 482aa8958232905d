import { t } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { DEFAULT_CHAT_IMAGE_COUNT, DEFAULT_FILE_UPLOAD_MAX_MB, isImageType } from "@/ui/pickers/uploadLimits";

type Settings = ReturnType<typeof useClientSettings.getState>;

/** The server may change the limits at any time, so read them whenever they are needed. */
export function uploadLimits({ values: { upload } }: Settings = useClientSettings.getState()) {
  return {
    imageCount: upload.maxImageCount || DEFAULT_CHAT_IMAGE_COUNT,
    fileMB: upload.maxFileSizeMb || DEFAULT_FILE_UPLOAD_MAX_MB,
  };
}

export const isImage = ({ mimeType }: ChatAttachmentDraft) => isImageType(mimeType);

/**
 * Android's websocket accepts messages of up to 16 MiB and silently closes for larger ones. Files are sent as Base64,
 * where three bytes become four.
 */
const MESSAGE_MAX_MB = 12;

/** Whether these files fit into one message. */
export function fitInMessage(files: readonly ChatAttachmentDraft[]): boolean {
  const bytes = files.reduce((sum, file) => sum + (file.upload ?? file).size, 0);
  return bytes <= MESSAGE_MAX_MB * 1_000_000;
}

export const tooLargeTogetherText = () => t("chat.messageTooLarge", { maxMB: MESSAGE_MAX_MB });

export const tooManyImagesText = () =>
  `${t("chat.uploadFailed")}\n${t("chat.imageUploadCountLimit", { max: uploadLimits().imageCount })}`;
