/*
 * Prepares a file attachment for display and opens it on a press. It hands the name, size label,
 * state and open action to `Presentation`, which does the drawing. A press first brings the file
 * onto the device, then passes its address on to be opened.
 */
import { useState } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { currentSession } from "@/core/sessionGuard";
import { materializeLocalAttachment, openLocalAttachment } from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { useAccessToken } from "@/session/state";
import { Presentation, PresentationIcon } from "@/slots/seam";

const MEGABYTE = 1024 * 1024;

function sizeLabel(bytes: number): string {
  // From 1048576 bytes on, one decimal is kept: 1572864 bytes give "1.5 MB".
  if (bytes >= MEGABYTE) return `${(bytes / MEGABYTE).toFixed(1)} MB`;
  // Rounds up, so 1025 bytes give "2 KB"; an empty file is still labelled "1 KB".
  return `${Math.max(1, Math.ceil(bytes / 1024))} KB`;
}

type FileAttachmentPreviewProps = {
  attachment: ChatAttachment;
  /** Whether the user's skin may draw the file. */
  uiEditable?: boolean;
};

export function FileAttachmentPreview({ attachment, uiEditable = false }: FileAttachmentPreviewProps) {
  const { t } = useTranslation();
  const [loading, setLoading] = useState(false);
  // Set once the file is on the device, and kept even if opening it then fails.
  const [available, setAvailable] = useState(false);
  const token = useAccessToken();

  async function open() {
    if (!token) return;
    // Taken before the first await, so that a failure can be matched to the session in which the
    // press happened.
    const session = currentSession();
    setLoading(true);
    try {
      const uri = await materializeLocalAttachment(token, attachment);
      setAvailable(true);
      await openLocalAttachment(uri, attachment);
    } catch {
      // A failure from an ended session stays silent. `finally` still runs after this return and
      // enables the button again.
      if (!session.holds()) return;
      showFeedback({ kind: "error", text: `${t("message.openFileFailed")}\n${t("message.downloadFileFailed")}` });
    } finally {
      setLoading(false);
    }
  }

  const name = attachment.file_name;
  return (
    <Presentation
      name="Attachment"
      enabled={uiEditable}
      data={{
        name,
        sizeLabel: sizeLabel(attachment.size),
        loading,
        available,
        Icon: PresentationIcon,
        open: { label: t("message.openFile", { name }), disabled: loading || !token, onPress: () => void open() },
      }}
    />
  );
}
