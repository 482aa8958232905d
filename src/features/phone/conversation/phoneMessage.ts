import { newUserMessageID } from "@/core/rpc/protocolErrors";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import type { DraftQuote } from "@/data/drafts/chatDrafts";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import type { PendingVoice } from "@/data/realtime/pendingVoice";
import type { PendingPhoneMessage } from "@/data/realtime/phoneSendState";
import { systemClock } from "@/platform/clock";
import { fromBase64 } from "@/platform/crypto";
import { files } from "@/platform/files";

/** What the user sends: one of these at a time. */
export type PhoneContent =
  | { kind: "text"; text: string; quote?: DraftQuote | null }
  | { kind: "sticker"; stickerId: string }
  | { kind: "image"; image: ChatAttachmentDraft }
  | { kind: "voice"; voice: PendingVoice }
  /** A stored picture or recording that the server has, but couldn't use. */
  | { kind: "again"; message: PhoneModeMessage };

/** The copy that the conversation shows until the stored one is there. */
export function optimisticMessage(content: PhoneContent, userId: string, beingId: string): PendingPhoneMessage {
  const clientId = content.kind === "voice" ? content.voice.id : newUserMessageID();
  const common: PendingPhoneMessage = {
    id: `pending:${clientId}`,
    client_message_id: clientId,
    user_id: userId,
    being_id: beingId,
    kind: "text_message",
    version: 1,
    role: "user",
    text: "",
    being_name: "",
    context_position: "",
    created_at: systemClock.now(),
    delivery_status: "sending",
  };
  switch (content.kind) {
    case "text": {
      const { text, quote } = content;
      return { ...common, text: text.trim(), quote_text: quote?.text ?? "", quote_role: quote?.role };
    }
    case "sticker":
      return { ...common, kind: "sticker_message", sticker_id: content.stickerId };
    case "image": {
      const { clientAttachmentId, fileName, mimeType, size, uri } = content.image;
      const id = `phone-image:${clientAttachmentId}`;
      return {
        ...common,
        id,
        kind: "image_message",
        image_name: `image-${clientAttachmentId}`,
        image_status: "pending",
        attachment: {
          id,
          client_attachment_id: clientAttachmentId,
          file_name: fileName,
          mime_type: mimeType,
          size,
          content_sha256: "",
          local_uri: uri,
        },
      };
    }
    case "voice": {
      const { id: voiceId, mimeType, audio, durationMs } = content.voice;
      const id = `phone-image:${voiceId}`;
      const name = `voice-${voiceId}`;
      return {
        ...common,
        id,
        kind: "voice_message",
        duration_ms: durationMs,
        image_name: name,
        image_status: "pending",
        attachment: {
          id,
          client_attachment_id: voiceId,
          file_name: name,
          mime_type: mimeType,
          size: audio.length,
          content_sha256: "",
        },
      };
    }
    case "again": {
      const { id, kind, duration_ms, transcript, image_name, attachment, created_at } = content.message;
      const isImage = kind === "image_message";
      return {
        ...common,
        id,
        kind,
        duration_ms,
        transcript,
        image_name,
        attachment,
        image_status: "pending",
        created_at: isImage ? created_at : common.created_at,
      };
    }
  }
}

/** The same for the server. Fails when the picture can't be read any more. */
export async function messageRequest(content: PhoneContent, { being_id, client_message_id }: PendingPhoneMessage) {
  const common = { beingId: being_id, clientMessageId: client_message_id };
  switch (content.kind) {
    case "text": {
      const { text, quote } = content;
      return { ...common, text: text.trim(), quoteText: quote?.text ?? "", quoteRole: quote?.role };
    }
    case "sticker":
      return { ...common, stickerId: content.stickerId };
    case "image": {
      const { clientAttachmentId, uri } = content.image;
      const { fileName, mimeType, content: base64 } = content.image.upload ?? content.image;
      const bytes = base64 ? fromBase64(base64) : new Uint8Array(await files.readBytes(uri));
      return { ...common, image: { clientAttachmentId, fileName, mimeType, content: bytes } };
    }
    case "voice": {
      const { id, mimeType, audio, durationMs } = content.voice;
      const voice = { clientAttachmentId: id, mimeType, content: new Uint8Array(audio), durationMs };
      return { ...common, voice };
    }
    case "again": {
      const { kind, image_name = "" } = content.message;
      return { ...common, [kind === "voice_message" ? "retryVoiceName" : "retryImageName"]: image_name };
    }
  }
}

/** By which a message is known again when the user sends the same once more. */
export function sentContent(content: PhoneContent) {
  const { kind } = content;
  switch (kind) {
    case "text":
      return { kind, content: content.text.trim() };
    case "sticker":
      return { kind, content: content.stickerId };
    case "image":
      return { kind, content: content.image.clientAttachmentId };
    case "voice":
      return { kind, content: content.voice.id };
    case "again":
      return { kind, content: content.message.id };
  }
}

/** What of it is the user's own words, which may be refused. */
export function textsOf(content: PhoneContent): string[] {
  if (content.kind === "text") return [content.text, content.quote?.text ?? ""];
  return content.kind === "image" ? [(content.image.upload ?? content.image).fileName] : [];
}
