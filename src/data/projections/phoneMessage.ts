import { eq } from "drizzle-orm";
import { useCallback, useSyncExternalStore } from "react";
import { isRecord, parseRecord, textOf, type JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { phoneModeMessages, type PhoneModeMessageModel } from "@/data/database/schema";
import { parseChatAttachments, type ChatAttachment } from "./chatMessage";
import { createProjector } from "./projector";

export type PhoneMessageKind =
  "text_message" | "image_message" | "voice_message" | "sticker_message" | "friend_request";

/** One message of the simulated phone as screens see it. Field names are the wire's. */
export interface PhoneModeMessage {
  id: string;
  client_message_id: string;
  being_id: string;
  kind: PhoneMessageKind;
  version: number;
  role: "user" | "assistant" | "system";
  text: string;
  /** Friend requests only; otherwise "". */
  being_name: string;
  /** The message's place in the being's conversation context: a decimal number, or "". */
  context_position: string;
  created_at: number;
  /** Text messages only. */
  reply_request_id?: string;
  quote_text?: string;
  quote_role?: "user" | "assistant";
  /** Text, image and voice messages only. */
  withdrawn?: boolean;
  /** Stickers only. */
  sticker_id?: string;
  /** Images and voice only, from here on. */
  duration_ms?: number;
  transcript?: string;
  image_name?: string;
  image_status?: string;
  error_code?: string;
  failure?: JsonRecord;
  attachment?: ChatAttachment;
  /** Only on the copy of a message that isn't stored yet. */
  delivery_status?: "sending" | "accepted" | "failed";
}

/** The newest format that this app reads; rows above it come from a newer server. */
const VERSION = 1;

/** One row gives one message, or none when it isn't to be shown. */
export function projectPhoneModeMessage(row: PhoneModeMessageModel): PhoneModeMessage[] {
  const kind = row.kind || "text_message";
  const payload = parseRecord(row.payloadJSON);
  if (row.version > VERSION || !(payload || kind === "text_message")) return [];
  const common = {
    id: row.id,
    client_message_id: textOf(payload?.client_message_id),
    being_id: row.beingId,
    version: row.version || VERSION,
    text: "",
    being_name: "",
    context_position: String(payload?.context_position ?? ""),
    created_at: row.createdAt,
  };
  switch (kind) {
    case "text_message":
      return textMessage(common, row, payload ?? {});
    case "sticker_message": {
      const role = row.role === "assistant" ? "assistant" : "user";
      return [{ ...common, kind, role, sticker_id: textOf(payload?.sticker_id) }];
    }
    case "image_message":
    case "voice_message":
      return [{ ...common, kind, role: "user", ...mediaFields(payload ?? {}) }];
    case "friend_request":
      return [{ ...common, kind, role: "system", client_message_id: "", being_name: textOf(payload?.being_name) }];
    default:
      return [];
  }
}

function textMessage(
  common: Omit<PhoneModeMessage, "kind" | "role">,
  { role, text }: PhoneModeMessageModel,
  payload: JsonRecord,
): PhoneModeMessage[] {
  const withdrawn = payload.withdrawn === true;
  if (!isSpeaker(role) || !(text.trim() || withdrawn)) return [];
  const { quote_role } = payload;
  return [
    {
      ...common,
      kind: "text_message",
      role,
      text,
      withdrawn,
      reply_request_id: textOf(payload.reply_request_id),
      quote_text: textOf(payload.quote_text),
      ...(isSpeaker(quote_role) && { quote_role }),
    },
  ];
}

function mediaFields(payload: JsonRecord): Partial<PhoneModeMessage> {
  const optionalText = (value: unknown) => (typeof value === "string" ? value : undefined);
  return {
    withdrawn: payload.withdrawn === true,
    duration_ms: typeof payload.duration_ms === "number" ? payload.duration_ms : undefined,
    transcript: optionalText(payload.transcript),
    image_name: optionalText(payload.image_name),
    image_status: optionalText(payload.status),
    error_code: optionalText(payload.error_code),
    failure: isRecord(payload.failure) ? payload.failure : undefined,
    attachment: parseChatAttachments(JSON.stringify([payload.attachment]))[0],
  };
}

function isSpeaker(role: unknown): role is "user" | "assistant" {
  return role === "user" || role === "assistant";
}

/** The display order. */
export function comparePhoneMessages(a: PhoneModeMessage, b: PhoneModeMessage): number {
  return a.created_at - b.created_at || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0);
}

export const createPhoneMessageProjector = () => createProjector(projectPhoneModeMessage, comparePhoneMessages);

export interface LocalPhoneModeMessages {
  messages: PhoneModeMessage[];
  ready: boolean;
  error: boolean;
}

/** One query and one projection for all screens that show the same conversation. */
interface SharedConversation {
  state: LocalPhoneModeMessages;
  listeners: Set<() => void>;
  stop(): void;
}

const conversations = new Map<string, SharedConversation>();
const LOADING: LocalPhoneModeMessages = { messages: [], ready: false, error: false };
const ALL_LOADING: LocalPhoneModeMessages = { ...LOADING, ready: true };

const stateOf = (beingId: string) => conversations.get(beingId)?.state ?? (beingId ? LOADING : ALL_LOADING);

function openConversation(beingId: string): SharedConversation {
  const show = (state: LocalPhoneModeMessages) => {
    conversation.state = state;
    for (const listener of [...conversation.listeners]) listener();
  };
  const project = createPhoneMessageProjector();
  const rows = companionDatabase.db
    .select()
    .from(phoneModeMessages)
    .where(beingId ? eq(phoneModeMessages.beingId, beingId) : undefined);
  const stop = observeQuery(
    rows,
    (result) => {
      const messages = project(result);
      const { state } = conversation;
      if (messages !== state.messages || !state.ready || state.error) show({ messages, ready: true, error: false });
    },
    {
      columns: ["kind", "version", "payloadJSON", "role", "text", "createdAt"],
      onError: () => show({ messages: [], ready: true, error: true }),
    },
  );
  const conversation: SharedConversation = { state: stateOf(beingId), listeners: new Set(), stop };
  return conversation;
}

/** The phone messages of one being, or of all beings without an id. */
export function useLocalPhoneModeMessages(beingId = ""): LocalPhoneModeMessages {
  const id = beingId.trim();
  const subscribe = useCallback(
    (listener: () => void) => {
      const conversation = conversations.get(id) ?? openConversation(id);
      conversations.set(id, conversation);
      conversation.listeners.add(listener);
      return () => {
        conversation.listeners.delete(listener);
        if (conversation.listeners.size > 0) return;
        conversation.stop();
        conversations.delete(id);
      };
    },
    [id],
  );
  return useSyncExternalStore(subscribe, () => stateOf(id));
}
