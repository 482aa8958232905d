import type { ChatMessage } from "@/data/projections/chatMessage";

/** A row without a message is the reply that streams in. */
export type ChatRow = { key: string; message?: ChatMessage };

/** What one computation of the rows passes on to the next. */
type ChatRowIdentity = {
  replyKey: string;
  replyRequestId: string;
  streaming: boolean;
  /** Row keys of replies that streamed on this screen, by message id. */
  aliases: ReadonlyMap<string, string>;
};

export const initialChatRowIdentity: ChatRowIdentity = {
  replyKey: "",
  replyRequestId: "",
  streaming: false,
  aliases: new Map(),
};

/** The ids are also set while the streaming reply's row isn't shown. */
export type ChatRowStream = { active: boolean; requestId: string; assistantMessageId: string };

// A message keeps its row object as long as its key stays the same, so that only changed rows are drawn again.
const rowsByMessage = new WeakMap<ChatMessage, ChatRow>();

function rowOf(message: ChatMessage, aliases: ReadonlyMap<string, string>): ChatRow {
  const isOwn = message.role === "user" && message.client_message_id !== "";
  const key = isOwn ? `user:${message.client_message_id}` : (aliases.get(message.id) ?? `message:${message.id}`);
  const known = rowsByMessage.get(message);
  if (known?.key === key) return known;
  const row = { key, message };
  rowsByMessage.set(message, row);
  return row;
}

/**
 * Computes the rows of a chat, oldest first. A row keeps its key when the stored message replaces the sent copy or the
 * streaming reply, so the list only sees a change of content. If a reply is stored before its stream has ended, only
 * the streaming row is shown.
 */
export function projectChatRows(
  messages: readonly ChatMessage[],
  stream: ChatRowStream,
  previous: ChatRowIdentity,
): { rows: ChatRow[]; identity: ChatRowIdentity } {
  const begins = stream.active && !previous.streaming;
  const replyKey = begins ? `reply:${stream.requestId || messages.at(-1)?.id || "initial"}` : previous.replyKey;
  const replyRequestId = stream.active ? stream.requestId : previous.replyRequestId;

  const aliases = new Map(previous.aliases);
  if (stream.assistantMessageId && replyKey && stream.requestId === replyRequestId) {
    aliases.set(stream.assistantMessageId, replyKey);
  }
  if (aliases.size) {
    const present = new Set(messages.map((message) => message.id)).add(stream.assistantMessageId);
    for (const id of aliases.keys()) if (!present.has(id)) aliases.delete(id);
  }

  const shown = stream.active ? messages.filter(({ id }) => id !== stream.assistantMessageId) : messages;
  const rows = shown.map((message) => rowOf(message, aliases));
  if (stream.active) rows.push({ key: replyKey });
  return { rows, identity: { replyKey, replyRequestId, streaming: stream.active, aliases } };
}

/**
 * Finds the user's message above the topmost visible one. If only the streaming reply is visible, finds its question.
 * `targetMessageId` is "" if there is no earlier message in the list.
 */
export function findPreviousUserMessage(
  messages: readonly ChatMessage[],
  visibleIds: readonly string[],
  typing: boolean,
): { anchorMessageId: string; targetMessageId: string } | undefined {
  const visible = new Set(visibleIds);
  const isVisible = (message: ChatMessage) => visible.has(message.id);
  let anchor = messages.findIndex((message) => message.role === "user" && isVisible(message));
  if (anchor < 0) anchor = messages.findIndex(isVisible);
  let end = anchor;
  if (anchor < 0 && typing) {
    anchor = messages.length - 1;
    end = messages.length;
  }
  const anchorMessage = messages[anchor];
  if (!anchorMessage) return undefined;
  const target = messages.slice(0, end).findLast((message) => message.role === "user");
  return { anchorMessageId: anchorMessage.id, targetMessageId: target?.id ?? "" };
}
