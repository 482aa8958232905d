import { strToU8 } from "fflate";
import { currentSession, requireSession } from "@/core/sessionGuard";
import { createSingleFlight } from "@/core/shared/async";
import { isRecord, parseJson } from "@/core/shared/json";
import type { ChatModel } from "@/data/database/schema";
import {
  getLocalAttachmentMetadata,
  materializeLocalAttachment,
  readLocalAttachmentBytes,
} from "@/data/media/attachments";
import { parseChatAttachments, type ChatAttachment } from "@/data/projections/chatMessage";
import { storedChat } from "@/data/queries/chats";
import { messagesOfChat, type SpokenMessage } from "@/data/queries/messages";
import { systemClock } from "@/platform/clock";
import { sha256 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { shareFile } from "@/platform/sharing";
import { createZipWriter } from "./zipFile";

const folder = files.join(files.cache, "chat-exports");

/** Archives contain whole conversations: deletes them, so that the next user of the device doesn't find them. */
export const deleteChatExports = () => files.delete(folder);

/** File systems take 255 bytes per name, and a character takes up to four. */
const MAX_TITLE_CHARACTERS = 50;

const oncePerChat = createSingleFlight();

/** Packs a chat with all its files into a ZIP archive and offers that to other apps. */
export function exportChatAsZip(accessToken: string, chatId: string): Promise<void> {
  return oncePerChat(chatId, () => exportChat(accessToken, chatId));
}

async function exportChat(accessToken: string, chatId: string): Promise<void> {
  const session = currentSession();
  const chat = await storedChat(chatId);
  if (!chat) throw new Error("chat_not_found");
  const history = (await messagesOfChat(chatId)).map(({ attachmentsJSON, ...message }) => ({
    ...message,
    attachments: checkedAttachments(message.id, attachmentsJSON),
  }));

  const title = [...safeName(chat.title)].slice(0, MAX_TITLE_CHARACTERS).join("");
  const fileName = `${title}-${safeName(chatId)}.zip`;
  const archive = files.join(folder, fileName);
  const partial = `${archive}.part`;
  try {
    await files.delete(partial);
    const file = await files.open(partial);
    try {
      const zip = createZipWriter(file);
      const records = [];
      for (const message of history) {
        const attachments = [];
        for (const attachment of message.attachments) {
          const { content, record } = await exportedAttachment(accessToken, message.id, attachment);
          requireSession(session);
          await zip.add(record.archive_path, content);
          attachments.push(record);
        }
        records.push(messageRecord(message, attachments));
      }
      const manifest = {
        schema_version: 1,
        exported_at: new Date(systemClock.now()).toISOString(),
        chat: chatRecord(chat),
        messages: records,
      };
      await zip.add("chat.json", strToU8(JSON.stringify(manifest, null, 2)));
      await zip.finish();
    } finally {
      await file.close();
    }
    requireSession(session);
    await files.move(partial, archive);
  } catch (error) {
    await files.delete(partial).catch(() => undefined);
    throw error;
  }
  const shared = await shareFile(archive, { mimeType: "application/zip", title: fileName });
  if (!shared) throw new Error("export_archive_save_unavailable");
}

/** Reads a message's attachments and throws if any is incomplete: an export with missing files would look complete. */
function checkedAttachments(messageId: string, json: string): ChatAttachment[] {
  if (!json.trim()) return [];
  const list = parseJson(json);
  if (list === undefined) throw new Error(`export_attachment_manifest_invalid:${messageId}`);
  if (!Array.isArray(list) || !list.every(isCompleteAttachment)) {
    throw new Error(`export_attachment_manifest_incomplete:${messageId}`);
  }
  return parseChatAttachments(json);
}

function isCompleteAttachment(item: unknown): boolean {
  if (!isRecord(item)) return false;
  const { id, client_attachment_id, file_name, mime_type, size, content_sha256 } = item;
  return (
    String(id ?? "").trim() !== "" &&
    [client_attachment_id ?? "", file_name, mime_type, content_sha256].every((text) => typeof text === "string") &&
    typeof size === "number" &&
    size >= 0
  );
}

async function exportedAttachment(accessToken: string, messageId: string, attachment: ChatAttachment) {
  const uri = await materializeLocalAttachment(accessToken, attachment);
  const { file_name, mime_type } = getLocalAttachmentMetadata(attachment);
  const content = await readLocalAttachmentBytes(uri);
  const record = {
    ...attachment,
    file_name,
    mime_type,
    // Size and hash of the file in the archive, since the server's copy can differ from the sender's file.
    size: content.length,
    content_sha256: await sha256(content),
    archive_path: `attachments/${safeName(messageId)}/${safeName(attachment.id)}-${safeName(file_name)}`,
  };
  return { content, record };
}

type ExportedAttachment = Awaited<ReturnType<typeof exportedAttachment>>["record"];

const chatRecord = (chat: ChatModel) => ({
  id: chat.id,
  being_id: chat.beingId,
  title: chat.title,
  title_icon: chat.titleIcon,
  memory_level: chat.memoryLevel,
  last_seen_message_id: chat.lastSeenMessageId,
  created_at: chat.createdAt,
  updated_at: chat.updatedAt,
});

function messageRecord(message: Omit<SpokenMessage, "attachmentsJSON">, attachments: ExportedAttachment[]) {
  return {
    id: message.id,
    being_id: message.beingId,
    chat_id: message.chatId,
    role: message.role,
    text: message.text,
    attachments_json: JSON.stringify(attachments.map(({ archive_path: _, ...attachment }) => attachment)),
    attachments,
    created_at: message.createdAt,
  };
}

/**
 * Makes one part of a path from any name. Without this, ".." could lead out of the folder into which the archive is
 * unpacked.
 */
function safeName(name: string): string {
  const safe = name.replace(/[\\/:*?"<>|\p{Cc}]/gu, "_").trim();
  return safe.replace(/^\.+$/, "_") || "attachment";
}
