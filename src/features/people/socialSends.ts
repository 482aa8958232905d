import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { tellFailure } from "@/core/feedback/tellFailure";
import { SocialMessageSchema, type SendSocialMessageRequestSchema } from "@/core/rpc/gen/companion/v1/social_pb";
import { currentSession } from "@/core/sessionGuard";
import { MESSAGE_PATIENCE_MS } from "@/core/shared/deadline";
import { uploadOf } from "@/data/drafts/attachmentDraft";
import { placeOfDraft } from "@/data/drafts/draftKeys";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import { isSending, post, type MessageContent, type OutgoingMessage, type Route } from "@/data/sending/outbox";
import { isSocialMessageStored } from "@/data/social/records";
import { syncSocial } from "@/data/social/sync";
import { serverClient } from "@/session/server/connection";
import { accessToken } from "@/session/state";

export const socialRoute: Route = {
  async send(message, signal) {
    const { id, content } = message;
    // Stored under the id by which the synced message looks for its picture, so that the user's own picture isn't
    // downloaded.
    if (content.kind === "image")
      await storeLocalAttachmentDraft({ ...content.image, clientAttachmentId: `social:${id}` });
    const options = { timeoutMs: MESSAGE_PATIENCE_MS, signal };
    const { requiredRevision } = await serverClient().sendSocialMessage(await requestOf(message), options);
    void syncPeople(requiredRevision);
  },
  sync: () => syncSocial(accessToken()),
  isStored: ({ conversation, id }) => isSocialMessageStored(placeOfDraft(conversation), id),
  failureText: "social.sendFailed",
};

/**
 * Resolves with true once the server has the message. Rejects only for a refused recording, so that the voice input
 * discards it.
 */
export async function sendToPerson(
  conversation: string,
  content: MessageContent,
  onSend: () => void,
  signal?: AbortSignal,
): Promise<boolean> {
  if (isSending(conversation)) return false;
  onSend();
  return post(socialRoute, conversation, content, signal);
}

/** Syncs friends and their messages. Shows a failure to the user and returns false. */
export async function syncPeople(requiredRevision = 0n): Promise<boolean> {
  const guard = currentSession();
  try {
    await syncSocial(accessToken(), false, requiredRevision);
    return true;
  } catch (failure) {
    if (guard.holds()) tellFailure(failure, "social.failed");
    return false;
  }
}

async function requestOf({ id: clientMessageId, conversation, content }: OutgoingMessage) {
  const request = (sent: MessageInitShape<typeof SendSocialMessageRequestSchema>["content"]) => ({
    conversationId: placeOfDraft(conversation),
    clientMessageId,
    content: sent,
  });
  switch (content.kind) {
    case "text":
      return request({ case: "text", value: content.text });
    case "sticker":
      return request({ case: "stickerId", value: content.stickerId });
    case "image":
      return request({ case: "image", value: { id: clientMessageId, ...(await uploadOf(content.image)) } });
    case "voice": {
      const { id, mimeType, durationMs, audio } = content.voice;
      const value = { id, fileName: "voice.m4a", mimeType, durationMs, content: new Uint8Array(audio) };
      return request({ case: "voice", value });
    }
    case "again":
      throw new Error("The server keeps no message between people that it can't use");
  }
}

/** What the conversation shows until the stored message is there. */
export function outgoingCopy({ id: clientMessageId, conversation, content, createdAt }: OutgoingMessage, me: string) {
  const common = {
    id: `pending:${clientMessageId}`,
    clientMessageId,
    conversationId: placeOfDraft(conversation),
    senderId: me,
    kind: content.kind,
    createdAt: BigInt(createdAt),
  };
  if (content.kind === "image") {
    const { mimeType, fileName, size } = content.image;
    const attachment = { id: clientMessageId, mimeType, fileName, size: BigInt(size) };
    return create(SocialMessageSchema, { ...common, attachment });
  }
  if (content.kind === "voice") {
    const { mimeType, audio, durationMs } = content.voice;
    const attachment = { id: clientMessageId, mimeType, size: BigInt(audio.length), durationMs };
    return create(SocialMessageSchema, { ...common, attachment });
  }
  return create(SocialMessageSchema, { ...common, text: content.kind === "text" ? content.text : "" });
}
