/*
 * Follows attachments from the upload menu to what would be sent, and shows a message's
 * attachments in fixed states below. Picked files become drafts, "Send" converts them for the
 * event, and the result is listed as text and drawn again from its content. Drafts stay after
 * sending, so another press converts them anew and replaces the earlier result.
 */
import { useState } from "react";
import { Image } from "react-native";
import { ChatFileUploadMenuItem } from "@/conversation/attachments/ChatFileUploadMenuItem";
import { ChatMessageAttachments } from "@/conversation/messages/attachments/ChatMessageAttachments";
import { attachmentsForEvent, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { sessionStore } from "@/session/state";
import { ProductPresentationScope } from "@/slots/seam";
import { AppFeedbackLayer } from "@/ui/feedback";
import { ProductButton, ProductPage, ProductText } from "@/ui/kit";
import { aPicture } from "../../fixtures-data/pictures";

/**
 * Changes are spread last and win over the defaults, so a sample names only what sets it apart.
 */
const anAttachment = (id: string, changes: Partial<ChatAttachment>): ChatAttachment => ({
  id,
  client_attachment_id: `gallery-${id}`,
  file_name: "beach.jpg",
  mime_type: "image/jpeg",
  size: 0,
  content_sha256: "",
  ...changes,
});

/** Attachments from the menu to the message, and those of a message in every state. */
export default function Attachments() {
  // Runs in the state initialiser, during the first render, so the token is there before any child
  // renders. An effect would come after the children's first render.
  useState(() => sessionStore.setState({ accessToken: "gallery" }));
  const [drafts, setDrafts] = useState<ChatAttachmentDraft[]>([]);
  const [sent, setSent] = useState<Awaited<ReturnType<typeof attachmentsForEvent>>>([]);
  // Kept in state so the pictures are made only once. The samples are a wide picture, a tall one,
  // a PDF of 1.5 MiB (1,572,864 bytes) and an image without a local file.
  const [shown] = useState(() => [
    anAttachment("1", { local_uri: aPicture(1200, 800) }),
    anAttachment("2", { local_uri: aPicture(600, 1500, 300) }),
    anAttachment("3", { file_name: "Letter to Mira.pdf", mime_type: "application/pdf", size: 1_572_864 }),
    anAttachment("4", { file_name: "gone.jpg" }),
  ]);
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <ProductPage scroll contentClassName="items-start gap-3 p-5">
          <ChatFileUploadMenuItem disabled={false} imageCount={drafts.length} onAttachmentsSelected={setDrafts} />
          {drafts.length > 0 && (
            <ProductButton label="Send" action={{ onPress: async () => setSent(await attachmentsForEvent(drafts)) }} />
          )}
          {sent.map((attachment) => (
            <ProductText key={attachment.client_attachment_id} testID="sent">
              {`${attachment.file_name} ${attachment.mime_type}`}
            </ProductText>
          ))}
          {sent.map(({ client_attachment_id, mime_type, content }) => (
            <Image
              key={client_attachment_id}
              testID="sent-image"
              source={{ uri: `data:${mime_type};base64,${content}` }}
              style={{ width: 120, height: 90 }}
            />
          ))}
          <ChatMessageAttachments attachments={shown} />
        </ProductPage>
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
