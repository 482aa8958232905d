import { or, type AnyColumn, type SQL } from "drizzle-orm";
import { isRecord, parseRecord, type JsonRecord } from "@/core/shared/json";
import type { DatabaseReader } from "@/data/database";
import { isOneOf } from "@/data/database/conditions";
import { messages, phoneModeMessages } from "@/data/database/schema";
import { deleteLocalAttachments } from "@/data/media/attachments";
import { parseChatAttachments, type ChatAttachment } from "@/data/projections/chatMessage";
import { companionSyncDiagnostics } from "./diagnostics";
import { fieldText, incoming, type CompanionSyncPayload } from "./payload";

/** The attachments of stored rows that the payload deletes or withdraws; read before it is applied. */
export async function attachmentsOfRemovedRows(
  db: DatabaseReader,
  payload: CompanionSyncPayload,
): Promise<ChatAttachment[]> {
  const withdrawn = incoming(payload.phoneModeMessages)
    .filter((record) => phonePayload(record)?.withdrawn === true)
    .map((record) => fieldText(record, "id"));
  const deletedBeings = payload.beings.deleted;
  const removed = (table: { id: AnyColumn; beingId: AnyColumn }, ids: string[]): SQL | undefined =>
    ids.length + deletedBeings.length > 0
      ? or(isOneOf(table.id, ids), isOneOf(table.beingId, deletedBeings))
      : undefined;
  const isRemovedChat = removed(messages, payload.messages.deleted);
  const isRemovedPhone = removed(phoneModeMessages, [...payload.phoneModeMessages.deleted, ...withdrawn]);
  const phoneColumns = {
    id: phoneModeMessages.id,
    kind: phoneModeMessages.kind,
    payload_json: phoneModeMessages.payloadJSON,
  };
  const chatRows = isRemovedChat
    ? await db.select({ attachments_json: messages.attachmentsJSON }).from(messages).where(isRemovedChat)
    : [];
  const phoneRows = isRemovedPhone ? await db.select(phoneColumns).from(phoneModeMessages).where(isRemovedPhone) : [];
  return [...chatRows.flatMap(chatAttachments), ...phoneRows.flatMap(phoneAttachments)];
}

/** Deletes files that no message of the payload still names. */
export async function deleteAttachmentFiles(removed: ChatAttachment[], payload: CompanionSyncPayload): Promise<void> {
  if (removed.length === 0) return;
  const deletedBeings = new Set(payload.beings.deleted);
  const stays = (record: JsonRecord) => !deletedBeings.has(fieldText(record, "being_id"));
  const kept = new Set(
    [
      ...incoming(payload.messages).filter(stays).flatMap(chatAttachments),
      ...incoming(payload.phoneModeMessages).filter(stays).flatMap(phoneAttachments),
    ].map((attachment) => attachment.client_attachment_id),
  );
  await deleteLocalAttachments(removed.filter((attachment) => !kept.has(attachment.client_attachment_id)));
}

/** A chat message's attachments, from a server record or a row with the same column names. */
export function chatAttachments(record: JsonRecord): ChatAttachment[] {
  return parseChatAttachments(fieldText(record, "attachments_json"));
}

export function phoneAttachments(record: JsonRecord): ChatAttachment[] {
  const attachment = phonePayload(record)?.attachment;
  return isRecord(attachment) ? parseChatAttachments(JSON.stringify([attachment])) : [];
}

/** The content of an image or voice message; others carry no files. */
function phonePayload(record: JsonRecord): JsonRecord | undefined {
  if (record.kind !== "image_message" && record.kind !== "voice_message") return undefined;
  const payload = parseRecord(fieldText(record, "payload_json"));
  // Every later pull would bring the damaged message again: failing here would end sync for good.
  if (!payload) companionSyncDiagnostics.info("phone payload unreadable", { id: record.id });
  return payload;
}
