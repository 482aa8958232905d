import { useCallback, useEffect, useState } from "react";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import type { Size } from "@/ui/media/placement";
import { useOnReconnect } from "@/ui/media/useOnReconnect";
import { afterImageFailure, resolveImage, storedImage, type AttachmentImage } from "./attachmentImage";

/**
 * The image of an attachment, from the first available source: stored on the device, downloaded, or loaded from the
 * server.
 */
export function useAttachmentImage(attachment: ChatAttachment, accessToken: string) {
  const { id, client_attachment_id, file_name, mime_type, size, content_sha256, local_uri } = attachment;
  const file = [id, client_attachment_id, file_name, mime_type, size, content_sha256, local_uri];
  const key = JSON.stringify([accessToken, ...file]);
  const start = () => ({ key, attachment, image: storedImage(attachment) });
  const [state, setState] = useState(start);
  // Every change of the message creates new attachment objects, so compare their content and start again only for
  // another file.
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
    /** Call it when the current source can't be shown. */
    tryNext: () => change(afterImageFailure),
    measured: (measured: Size) => {
      if (measured.width > 0 && measured.height > 0) change((image) => ({ ...image, size: measured }));
    },
  };
}
