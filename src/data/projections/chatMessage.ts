import { parseJson } from "@/core/shared/json";
import type { MessageModel } from "@/data/database/schema";

/** One attachment of a message. Field names are the wire's. */
export interface ChatAttachment {
  id: string;
  /** Names the attachment's files on this device. */
  client_attachment_id: string;
  file_name: string;
  mime_type: string;
  /** In bytes; 0 when unknown. */
  size: number;
  /** Lower-case hexadecimal; "" when unknown. */
  content_sha256: string;
  /** Voice clips only. */
  duration_ms?: number;
  /** The picked file, on copies of messages that aren't stored yet. */
  local_uri?: string;
}

/** One chat message as screens see it. Field names are the wire's. */
export interface ChatMessage {
  id: string;
  client_message_id: string;
  being_id: string;
  chat_id: string;
  role: "user" | "assistant";
  text: string;
  model_display_name: string;
  caption_error_code: string;
  caption_request_id: string;
  asr_error_code: string;
  asr_request_id: string;
  thinking: string;
  thinking_duration_ms: number;
  recall_count: number;
  memory_level: string;
  attachments: ChatAttachment[];
  created_at: number;
  /** Only on the copy of a message that isn't stored yet. */
  delivery_status?: "sending" | "failed";
}

/** Reads an attachment list tolerantly: what can't be read is left out. */
export function parseChatAttachments(json: string): ChatAttachment[] {
  const list = parseJson(json);
  if (!Array.isArray(list) || list.includes(null)) return [];
  return list.flatMap((item: Record<string, unknown>) => {
    const id = String(item.id ?? "").trim();
    if (!id) return [];
    const duration = Number(item.duration_ms);
    return {
      id,
      client_attachment_id: String(item.client_attachment_id ?? "").trim() || `server-${id}`,
      file_name: String(item.file_name ?? ""),
      mime_type: String(item.mime_type ?? "application/octet-stream"),
      size: Number(item.size ?? 0) || 0,
      content_sha256: String(item.content_sha256 ?? ""),
      ...(duration > 0 && { duration_ms: duration }),
    };
  });
}

export function chatMessageFromModel(row: MessageModel): ChatMessage {
  return {
    id: row.id,
    client_message_id: row.clientMessageId,
    being_id: row.beingId,
    chat_id: row.chatId,
    role: row.role === "user" ? "user" : "assistant",
    text: row.text,
    model_display_name: row.modelDisplayName,
    caption_error_code: row.captionErrorCode,
    caption_request_id: row.captionRequestId,
    asr_error_code: row.asrErrorCode,
    asr_request_id: row.asrRequestId,
    thinking: row.thinking,
    thinking_duration_ms: row.thinkingDurationMS,
    recall_count: row.recallCount,
    memory_level: row.memoryLevel || "off",
    attachments: parseChatAttachments(row.attachmentsJSON),
    created_at: row.createdAt,
  };
}
