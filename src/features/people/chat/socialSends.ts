import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { and, eq } from "drizzle-orm";
import { createStore } from "zustand/vanilla";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionRPCErrorReason } from "@/core/rpc/failureTexts";
import {
  SendSocialMessageRequestSchema,
  SocialMessageSchema,
  type SendSocialMessageRequest,
  type SocialConversation,
  type SocialMessage,
} from "@/core/rpc/gen/companion/v1/social_pb";
import { assertUserContentAllowed, isModerationReason } from "@/core/rpc/moderation";
import { currentSession } from "@/core/sessionGuard";
import { companionDatabase } from "@/data/database";
import { socialMessages } from "@/data/database/schema";
import { uploadOf, type ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { clearSentDraft } from "@/data/drafts/chatDrafts";
import { openPhoneSends } from "@/data/drafts/openPhoneSends";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import type { PendingVoice } from "@/data/realtime/pendingVoice";
import { syncSocial } from "@/data/social/sync";
import { systemClock } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";
import { askServer } from "@/session/askServer";
import { lookForServer } from "@/session/restore";
import { session } from "@/session/state";

/** Pictures over a slow line take their time. */
const SEND_DEADLINE_MS = 65_000;

/** A message that the device doesn't have from the server yet. */
export interface PendingSocialMessage {
  message: SocialMessage;
  /** What a retry sends again, unchanged. */
  request: SendSocialMessageRequest;
  failed: boolean;
}

interface Options {
  conversationId: string;
  draftKey: string;
  /** Undefined until the device has it. */
  conversation: () => SocialConversation | undefined;
  /** A message leaves: the list follows it. */
  onSend: () => void;
}

export type SocialSends = ReturnType<typeof createSocialSends>;

/** How one conversation's messages leave, one at a time. It ends with the screen; the text in the composer stays. */
export function createSocialSends({ conversationId, draftKey, conversation, onSend }: Options) {
  const store = createStore(() => ({ pending: [] as PendingSocialMessage[], sending: false, error: "" }));
  const show = (change: Partial<ReturnType<typeof store.getState>>) => store.setState(change);
  const fail = (failure: unknown, text = "social.failed") => show({ error: companionRPCErrorMessage(failure, text) });
  const without = (id: string) => store.getState().pending.filter(({ request }) => request.clientMessageId !== id);

  /** Gives true once the server has the message. Only a refused recording fails: its input throws it away then. */
  async function send(request: SendSocialMessageRequest): Promise<boolean> {
    const { clientMessageId: id, content } = request;
    const known = conversation();
    if (!known || store.getState().sending) return false;
    if (!session().accessToken) {
      lookForServer();
      show({ error: t("social.sendFailed") });
      return false;
    }
    try {
      assertUserContentAllowed(textOf(request));
    } catch (failure) {
      fail(failure);
      return false;
    }

    const message = pendingMessage(request, known.myActorId);
    show({ sending: true, error: "", pending: [...without(id), { message, request, failed: false }] });
    onSend();
    try {
      if (content.case === "text" || content.case === "stickerId") {
        await openPhoneSends.open({ draftKey, clientMessageId: id, kind: content.case, content: content.value });
      }
      if (await hasArrived(id)) return true;
      const answer = await askServer((client) => client.sendSocialMessage(request), SEND_DEADLINE_MS);
      if (answer.kind === "ended") return false;
      if (answer.kind === "answered") {
        await openPhoneSends.close(id);
        void sync(answer.data.requiredRevision);
        return true;
      }
      // The stored copy may have come instead of the answer.
      if (await hasArrived(id)) return true;
      fail(answer.failure, "social.sendFailed");
      if (isModerationReason(companionRPCErrorReason(answer.failure))) {
        show({ pending: without(id) });
        if (content.case === "voice") throw answer.failure;
        return false;
      }
      show({ pending: [...without(id), { message, request, failed: true }] });
      return false;
    } finally {
      show({ sending: false });
    }
  }

  async function hasArrived(id: string): Promise<boolean> {
    if (!(await isSocialMessageStored(conversationId, id))) return false;
    await openPhoneSends.close(id);
    show({ pending: without(id) });
    return true;
  }

  async function sync(requiredRevision = 0n): Promise<boolean> {
    const guard = currentSession();
    try {
      await syncSocial(session().accessToken ?? "", false, requiredRevision);
      return true;
    } catch (failure) {
      if (guard.holds()) fail(failure);
      return false;
    }
  }

  const requestOf = (content: SendSocialMessageRequest["content"], clientMessageId: string) =>
    create(SendSocialMessageRequestSchema, { conversationId, clientMessageId, content });

  /** The same keeps its id until it is known to have arrived, so that no second attempt says it twice. */
  async function sendNamed(kind: "text" | "stickerId", value: string): Promise<boolean> {
    const id = await openPhoneSends.idOf(draftKey, { kind, content: value });
    return send(requestOf({ case: kind, value }, id ?? randomUUID()));
  }

  return {
    store,
    sync,
    show,

    sendText: (text: string) => sendNamed("text", text),
    sendSticker: (stickerId: string) => sendNamed("stickerId", stickerId),

    async sendImage(draft: ChatAttachmentDraft): Promise<boolean> {
      const id = draft.clientAttachmentId;
      try {
        assertUserContentAllowed((draft.upload ?? draft).fileName);
        // Under the name by which the row looks for it: nobody downloads their own picture.
        await storeLocalAttachmentDraft({ ...draft, clientAttachmentId: `social:${id}` });
        return await send(requestOf(upload("image", { id, ...(await uploadOf(draft)) }), id));
      } catch (failure) {
        fail(failure);
        return false;
      }
    },

    sendVoice({ id, mimeType, audio, durationMs }: PendingVoice): Promise<boolean> {
      const content = new Uint8Array(audio);
      return send(requestOf(upload("voice", { id, fileName: "voice.m4a", mimeType, durationMs, content }), id));
    },

    /** A failed row goes out again. Its text may still stand in the composer, where another tap would send it twice. */
    async retry({ request }: PendingSocialMessage): Promise<void> {
      const { content } = request;
      const sent = await send(request).catch(() => false);
      if (sent && content.case === "text") clearSentDraft(draftKey, content.value);
    },

    /** The device has these messages: their copies go, and a text whose answer was lost leaves the composer. */
    async settle(messages: readonly SocialMessage[]): Promise<void> {
      const stored = new Set(messages.map(({ clientMessageId }) => clientMessageId));
      const { pending, sending } = store.getState();
      if (pending.some(({ request }) => stored.has(request.clientMessageId))) {
        show({ pending: pending.filter(({ request }) => !stored.has(request.clientMessageId)) });
      }
      // While a send runs it settles its own text.
      if (!sending) await openPhoneSends.settle(draftKey, ({ clientMessageId }) => stored.has(clientMessageId));
    },

    async isAccepted({ id }: PendingVoice): Promise<boolean> {
      await sync();
      return isSocialMessageStored(conversationId, id);
    },
  };
}

type Upload = MessageInitShape<typeof SendSocialMessageRequestSchema>["content"];

const upload = (kind: "image" | "voice", value: object) =>
  create(SendSocialMessageRequestSchema, { content: { case: kind, value } as Upload }).content;

function textOf({ content }: SendSocialMessageRequest): string {
  if (content.case === "text") return content.value;
  return content.case === "image" || content.case === "voice" ? content.value.fileName : "";
}

function pendingMessage({ clientMessageId, conversationId, content }: SendSocialMessageRequest, senderId: string) {
  const file = content.case === "image" || content.case === "voice" ? content.value : undefined;
  return create(SocialMessageSchema, {
    id: `pending:${clientMessageId}`,
    clientMessageId,
    conversationId,
    senderId,
    kind: content.case === "stickerId" ? "sticker" : content.case,
    text: content.case === "text" ? content.value : "",
    createdAt: BigInt(systemClock.now()),
    attachment: file && {
      id: file.id,
      mimeType: file.mimeType,
      fileName: file.fileName,
      size: BigInt(file.content.length),
      durationMs: file.durationMs,
    },
  });
}

async function isSocialMessageStored(conversationId: string, clientMessageId: string): Promise<boolean> {
  const isIt = and(
    eq(socialMessages.conversationId, conversationId),
    eq(socialMessages.clientMessageId, clientMessageId),
  );
  return (await companionDatabase.db.$count(socialMessages, isIt)) > 0;
}
