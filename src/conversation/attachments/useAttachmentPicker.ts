import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { currentSession } from "@/core/sessionGuard";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import {
  CAMERA_PERMISSION_DENIED_CODE,
  fileUploadMaxBytes,
  logImagePerf,
  pickFile,
  pickImageFile,
  pickImageFiles,
  takePhotoFile,
  UPLOAD_FILE_TOO_LARGE_CODE,
  UPLOAD_FILE_TYPE_UNSUPPORTED_CODE,
  UPLOAD_IMAGE_COUNT_EXCEEDED_CODE,
  UPLOAD_IMAGE_UNREADABLE_CODE,
  type FileHandle,
} from "@/ui/pickers";
import { draftFile, draftImage, IMAGE_COMPRESSION_FAILED } from "./compressChatImage";
import { tooManyImagesText, uploadLimits } from "./uploadLimits";

export type AttachmentSource = "image" | "camera" | "file";

async function pick(source: AttachmentSource, freePlaces: number | undefined): Promise<FileHandle[]> {
  if (source === "image" && freePlaces !== undefined) return pickImageFiles(freePlaces);
  const pickOne = {
    image: pickImageFile,
    camera: takePhotoFile,
    file: () => pickFile(fileUploadMaxBytes(uploadLimits().fileMB)),
  };
  const file = await pickOne[source]();
  return file ? [file] : [];
}

async function draftsFrom(source: AttachmentSource, imageCount: number | undefined): Promise<ChatAttachmentDraft[]> {
  const freePlaces = () =>
    imageCount === undefined || source === "file" ? undefined : uploadLimits().imageCount - imageCount;
  const checkPlaces = (needed: number) => {
    if (needed > (freePlaces() ?? needed)) throw new Error(UPLOAD_IMAGE_COUNT_EXCEEDED_CODE);
  };
  checkPlaces(1);
  const drafts: ChatAttachmentDraft[] = [];
  // One after the other: each large photo takes much memory while it is made smaller.
  for (const file of await pick(source, freePlaces())) {
    drafts.push(source === "file" ? draftFile(file) : await draftImage(file));
  }
  checkPlaces(drafts.length);
  return drafts;
}

function failureText(failure: unknown, source: AttachmentSource): string {
  switch (failure instanceof Error ? failure.message : "") {
    case IMAGE_COMPRESSION_FAILED:
      return `${t("chat.uploadFailed")}\n${t("chat.imageCompressionFailed")}`;
    case UPLOAD_IMAGE_COUNT_EXCEEDED_CODE:
      return tooManyImagesText();
    case UPLOAD_IMAGE_UNREADABLE_CODE:
      return t("avatar.readFailed");
    case CAMERA_PERMISSION_DENIED_CODE:
      return `${t("chat.cameraPermissionTitle")}\n${t("chat.cameraPermissionDenied")}`;
    case UPLOAD_FILE_TOO_LARGE_CODE:
      if (source === "file") return t("chat.fileUploadTooLarge", { maxMB: uploadLimits().fileMB });
      return `${t("chat.uploadFailed")}\n${t("chat.uploadTooLarge")}`;
    case UPLOAD_FILE_TYPE_UNSUPPORTED_CODE:
      return t("chat.uploadTypeUnsupported");
    default:
      return `${t("chat.readFailed")}\n${t("chat.attachmentReadFailed")}`;
  }
}

/** Lets the user choose attachments, one selection at a time, and tells of every failure itself. */
export function useAttachmentPicker(
  disabled: boolean,
  onAttachmentsSelected: (drafts: ChatAttachmentDraft[]) => void,
  imageCount?: number,
) {
  const [selecting, run] = useOneAtATime();

  async function select(source: AttachmentSource): Promise<void> {
    const session = currentSession();
    logImagePerf("selection_started", { source });
    try {
      const drafts = await draftsFrom(source, imageCount);
      if (drafts.length) {
        logImagePerf("drafts_ready", { source, diagnosticIds: drafts.map((draft) => draft.clientAttachmentId) });
        onAttachmentsSelected(drafts);
      }
    } catch (failure) {
      if (session.holds()) showFeedback({ kind: "error", text: failureText(failure, source) });
    }
  }
  const selectAttachment = async (source: AttachmentSource) => void (disabled || (await run(() => select(source))));
  return { selecting, selectAttachment };
}
