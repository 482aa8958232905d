/*
 * Puts the composer and, above it, a notice about a send that is taking long. The notice watches
 * the pending send in the draft store by its request id and starts a timer for it; the composer
 * gets its props passed through, along with a file upload entry for its menu.
 */
import { memo, useEffect, useState } from "react";
import { useTranslation } from "@/core/i18n";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { systemClock } from "@/platform/clock";
import { Presentation } from "@/presentation/seam";
import { ChatFileUploadMenuItem } from "../attachments/ChatFileUploadMenuItem";
import { ChatComposer, type ChatComposerProps } from "../composer";

/** A message that arrives sooner needs no word about it, which would only move the composer up and down again. */
const QUIET_SEND_MS = 1500;

type ChatComposerAreaProps = Pick<
  ChatComposerProps,
  | "draftKey"
  | "canSend"
  | "sendMessage"
  | "showStopReply"
  | "canStopReply"
  | "stopPending"
  | "stopReply"
  | "failedDraft"
  | "onFailedDraftConsumed"
  | "attachmentsEnabled"
  | "attachmentMenuOpen"
  | "onAttachmentMenuOpenChange"
> & { activeUserId: string };

/** What lies below the messages. The words of a reply don't concern it: it is drawn apart from them. */
export const ChatComposerArea = memo(function ChatComposerArea(props: ChatComposerAreaProps) {
  const { draftKey, activeUserId, canSend } = props;
  // Keying by draftKey mounts a new composer for another draft, so no local state is carried over.
  // Signed out, with an empty activeUserId, drafts can't be edited.
  return (
    <>
      <UnconfirmedSendNotice draftKey={draftKey} />
      <ChatComposer
        {...props}
        key={draftKey}
        uiEditable
        allowDraftEditing={activeUserId !== ""}
        extraItems={(imageCount, onSelected) => (
          <ChatFileUploadMenuItem disabled={!canSend} imageCount={imageCount} onAttachmentsSelected={onSelected} />
        )}
      />
    </>
  );
});

function UnconfirmedSendNotice({ draftKey }: { draftKey: string }) {
  const { t } = useTranslation();
  const requestId = useChatDraftStore(({ pending }) => pending[draftKey]?.requestId);
  const [lateRequestId, setLateRequestId] = useState<string>();
  // Each new request id starts its own wait; a send that ends earlier clears the timer through the
  // cleanup.
  useEffect(() => {
    if (!requestId) return;
    const timer = systemClock.setTimeout(() => setLateRequestId(requestId), QUIET_SEND_MS);
    return () => systemClock.clearTimeout(timer);
  }, [requestId]);
  // Comparing ids spares a reset: if r1 was late and r2 follows, lateRequestId is still r1, so the
  // notice hides until r2 has waited 1500 ms itself.
  if (!requestId || requestId !== lateRequestId) return null;
  const text = t("chat.recovery.waiting");
  return <Presentation name="Notice" data={{ kind: "recovery", text, fill: "transparent", hasBackground: false }} />;
}
