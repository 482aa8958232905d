import { useCallback, useEffect, useState } from "react";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import type { Size } from "@/ui/media/placement";
import { useOnReconnect } from "@/ui/media/useOnReconnect";
import { afterImageFailure, resolveImage, storedImage, type AttachmentImage } from "./attachmentImage";

/** The image of an attachment as it becomes available: stored, downloaded, or shown from the server. */
export function useAttachmentImage(attachment: ChatAttachment, accessToken: string) {
  const { id, client_attachment_id, file_name, mime_type, size, content_sha256, local_uri } = attachment;
  const file = [id, client_attachment_id, file_name, mime_type, size, content_sha256, local_uri];
  const key = JSON.stringify([accessToken, ...file]);
  const start = () => ({ key, attachment, image: storedImage(attachment) });
  const [state, setState] = useState(start);
  // Rows are read anew on every change of the message: only another file starts over.
  if (state.key !== key) setState(start);

  const change = useCallback(
    (next: (image: AttachmentImage) => AttachmentImage) =>
      setState((now) => (now.key === key ? { ...now, image: next(now.image) } : now)),
    [key],
  );
  const known = state.attachment;
  useEffect(() => {
    void resolveImage(known, accessToken, (step) => change((image) => ({ ...image, ...step })));
  }, [known, accessToken, change]);

  useOnReconnect(state.image.failed, () => setState({ ...start(), attachment: { ...attachment } }));

  return {
    ...state.image,
    /** The shown source can't be read. */
    tryNext: () => change(afterImageFailure),
    measured: (measured: Size) => {
      if (measured.width > 0 && measured.height > 0) change((image) => ({ ...image, size: measured }));
    },
  };
}
