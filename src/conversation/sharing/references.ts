import { isRecord } from "@/core/shared/json";

export type KeepsakeSource = "chat" | "phone";

/** Points to one message of the user's conversations with a being. */
export interface KeepsakeReference {
  /** "phone_image" is a picture that isn't a stored message yet. */
  source: KeepsakeSource | "phone_image";
  messageId: string;
  /** Index of the bubble within a phone reply, counted from 0. */
  replyIndex: number;
}

const MAX_REFERENCES = 50;
const MAX_LENGTH = 8192;

/** The reference to a stored message; undefined for an id that the server doesn't know. */
export function keepsakeReference(source: KeepsakeSource, messageId: string): KeepsakeReference | undefined {
  const match = /^([1-9][0-9]*)(?::reply:([0-9]{6}))?$/.exec(messageId);
  const [, id, position] = match ?? [];
  if (!id || messageId.endsWith("\n") || (position && (source !== "phone" || Number(position) < 2))) return undefined;
  return { source, messageId: id, replyIndex: position ? Number(position) - 1 : 0 };
}

/** Like `keepsakeReference`, but also accepts a picture on the phone that isn't stored as a message yet. */
export function keepsakeShareReference(source: KeepsakeSource, messageId: string): KeepsakeReference | undefined {
  const [, image] = /^phone-image:([0-9a-fA-F-]{36})$/.exec(messageId) ?? [];
  if (image && source === "phone") return { source: "phone_image", messageId: image, replyIndex: 0 };
  return keepsakeReference(source, messageId);
}

/**
 * Reads the messages for a new keepsake from the page's address. Returns an empty list for an empty text, and undefined
 * for an invalid one.
 */
export function parseKeepsakeReferences(text = ""): KeepsakeReference[] | undefined {
  if (!text) return [];
  if (text.length > MAX_LENGTH) return undefined;
  let list: unknown;
  try {
    list = JSON.parse(text);
  } catch {
    return undefined;
  }
  if (!Array.isArray(list) || list.length === 0 || list.length > MAX_REFERENCES) return undefined;
  const references = list.flatMap((entry: unknown) => readReference(entry) ?? []);
  return references.length === list.length ? references : undefined;
}

function readReference(entry: unknown): KeepsakeReference | undefined {
  if (!isRecord(entry)) return undefined;
  const { source, messageId, replyIndex } = entry;
  const isValid =
    (source === "chat" || source === "phone") &&
    typeof messageId === "string" &&
    /^[1-9][0-9]*$/.test(messageId) &&
    Number.isSafeInteger(replyIndex) &&
    (source === "chat" ? replyIndex === 0 : (replyIndex as number) >= 0);
  return isValid ? { source, messageId, replyIndex: replyIndex as number } : undefined;
}

/** Address of the page that makes a keepsake from these messages. */
export const keepsakeRoute = (beingId: string, ...references: KeepsakeReference[]) => ({
  pathname: "/growth/work" as const,
  params: { being_id: beingId, references: JSON.stringify(references) },
});
