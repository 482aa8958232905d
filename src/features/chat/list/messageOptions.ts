import { keepsakeReference } from "@/conversation/sharing/references";
import type { ChatMessage } from "@/data/projections/chatMessage";

/** Ids of the messages that determine what can be done with each message; "" for none. */
type Landmarks = {
  latestReplyId: string;
  latestQuestionId: string;
  /** The first question of the whole chat. "" while older messages aren't loaded. */
  firstQuestionId: string;
};

export function findLandmarks(messages: readonly ChatMessage[], hasOlderMessages: boolean): Landmarks {
  const isQuestion = ({ role }: ChatMessage) => role === "user";
  return {
    latestReplyId: messages.findLast(({ role }) => role === "assistant")?.id ?? "",
    latestQuestionId: messages.findLast(isQuestion)?.id ?? "",
    firstQuestionId: (hasOlderMessages ? undefined : messages.find(isQuestion)?.id) ?? "",
  };
}

/** Whether the server has the message. Others have no numeric id. */
export const isStored = ({ id }: Pick<ChatMessage, "id">) => /^\d+$/.test(id);

/** True if the same speaker has written a later message. Editing then changes only the text, without a new reply. */
export const isHistorical = ({ id }: ChatMessage, { latestReplyId, latestQuestionId }: Landmarks) =>
  id !== latestReplyId && id !== latestQuestionId;

/** What the user can do with a message. */
export function messageOptions(message: ChatMessage, landmarks: Landmarks, mayEditHistory: boolean) {
  const { id, text, delivery_status } = message;
  if (delivery_status === "sending") return { canEdit: false, canDelete: false, showRegenerate: false };
  // The server doesn't have this message: editing returns its text to the composer.
  if (!isStored(message)) return { canEdit: text.trim() !== "", canDelete: false, showRegenerate: false };
  return {
    canEdit: mayEditHistory || !isHistorical(message, landmarks),
    canDelete: id === landmarks.latestQuestionId && id !== landmarks.firstQuestionId,
    showRegenerate: id === landmarks.latestReplyId,
  };
}

/** Whether the message can become part of a keepsake: it has words or pictures, and the server knows it. */
export const canBeKept = ({ id, text, attachments }: ChatMessage): boolean =>
  keepsakeReference("chat", id) !== undefined &&
  (text.trim() !== "" || attachments.some(({ mime_type }) => mime_type.startsWith("image/")));
