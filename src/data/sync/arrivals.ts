import { companionDatabase } from "@/data/database";
import { isOneOf } from "@/data/database/conditions";
import { messages, phoneModeMessages } from "@/data/database/schema";
import { fieldText, incoming, type CompanionSyncPayload } from "./payload";

/** A being's message that has just arrived, for in-app notices. */
export type ArrivalNotice = { id: string; being_id: string; text: string; created_at: number } & (
  { kind: string } | { chat_id: string }
);

/**
 * The new phone messages that may deserve a notice. Call this before the payloads are applied: afterwards, new messages
 * can't be told from known ones.
 */
export async function newPhoneMessageIds(payloads: CompanionSyncPayload[]): Promise<string[]> {
  const ids = payloads
    .flatMap((payload) => incoming(payload.phoneModeMessages))
    .filter((record) => record.role === "assistant" && isNoticedKind(fieldText(record, "kind")))
    .map((record) => fieldText(record, "id"));
  if (ids.length === 0) return [];
  const stored = await companionDatabase.db
    .select({ id: phoneModeMessages.id })
    .from(phoneModeMessages)
    .where(isOneOf(phoneModeMessages.id, ids));
  const known = new Set(stored.map(({ id }) => id));
  return [...new Set(ids)].filter((id) => !known.has(id));
}

/** The notices of payloads that have been applied, read from what was really stored. */
export async function arrivalNotices(payloads: CompanionSyncPayload[], phoneIds: string[]): Promise<ArrivalNotice[]> {
  const chatIds = payloads
    .flatMap((payload) => payload.messages.created)
    .filter((record) => record.role === "assistant" && fieldText(record, "client_message_id").startsWith("behavior:"))
    .map((record) => fieldText(record, "id"));
  const { db } = companionDatabase;
  const [phoneRows, chatRows] = await Promise.all([
    phoneIds.length > 0 ? db.select().from(phoneModeMessages).where(isOneOf(phoneModeMessages.id, phoneIds)) : [],
    chatIds.length > 0 ? db.select().from(messages).where(isOneOf(messages.id, chatIds)) : [],
  ]);
  const phoneNotices = phoneRows
    .filter(({ role, kind, version, text }) => {
      const hasContent = kind === "sticker_message" || text.trim() !== "";
      return role === "assistant" && isNoticedKind(kind) && version <= 1 && hasContent;
    })
    .map(({ id, beingId, text, createdAt, kind }) => ({ id, being_id: beingId, text, created_at: createdAt, kind }));
  const chatNotices = chatRows
    .filter(({ role, text }) => role === "assistant" && text.trim() !== "")
    .map(({ id, beingId, text, createdAt, chatId }) => ({
      id,
      being_id: beingId,
      text,
      created_at: createdAt,
      chat_id: chatId,
    }));
  return [...phoneNotices, ...chatNotices];
}

function isNoticedKind(kind: string): boolean {
  return kind === "" || kind === "text_message" || kind === "sticker_message";
}
