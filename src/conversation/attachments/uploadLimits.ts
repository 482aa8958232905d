import { t } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { DEFAULT_CHAT_IMAGE_COUNT, DEFAULT_FILE_UPLOAD_MAX_MB, isImageType } from "@/ui/pickers/uploadLimits";

type Settings = ReturnType<typeof useClientSettings.getState>;

/** The server may change them at any time: ask when they count. */
export function uploadLimits({ values: { upload } }: Settings = useClientSettings.getState()) {
  return {
    imageCount: upload.maxImageCount || DEFAULT_CHAT_IMAGE_COUNT,
    fileMB: upload.maxFileSizeMb || DEFAULT_FILE_UPLOAD_MAX_MB,
  };
}

export const isImage = ({ mimeType }: ChatAttachmentDraft) => isImageType(mimeType);

/** Android's websocket takes up to 16 MiB and closes without a word at more; there, three bytes of a file fill four. */
const MESSAGE_MAX_MB = 12;

/** Whether one message can carry these. */
export function fitInMessage(files: readonly ChatAttachmentDraft[]): boolean {
  const bytes = files.reduce((sum, file) => sum + (file.upload ?? file).size, 0);
  return bytes <= MESSAGE_MAX_MB * 1_000_000;
}

export const tooLargeTogetherText = () => t("chat.messageTooLarge", { maxMB: MESSAGE_MAX_MB });

export const tooManyImagesText = () =>
  `${t("chat.uploadFailed")}\n${t("chat.imageUploadCountLimit", { max: uploadLimits().imageCount })}`;
