import { isNewerId } from "@/core/shared/ids";
import type { PendingDraft } from "@/data/drafts/chatDrafts";
import type { ChatMessage } from "@/data/projections/chatMessage";
import type { AssistantStream, ChatUIState, ReplyFailure } from "@/data/realtime/realtimeStore";

/**
 * What the screen needs to know about a streaming reply besides its text. It stays the same for most pieces, so that
 * not every piece causes a redraw.
 */
export type ReplyOutline = Pick<AssistantStream, "chat_id" | "request_id" | "assistant_message_id" | "done"> & {
  hasText: boolean;
};

export function outlineOf(stream: AssistantStream | undefined): ReplyOutline | undefined {
  if (!stream) return undefined;
  const { chat_id, request_id, assistant_message_id, done, text } = stream;
  return { chat_id, request_id, assistant_message_id, done, hasText: text !== "" };
}

/** A reply that is being regenerated, because its question was edited or the user asked for another reply. */
export interface ReplyReplacement {
  /** The old reply. It is hidden at once, while the server still has it. `null` if there was none. */
  replacedReplyId: string | null;
  /**
   * The question with its new text. It stays on screen, even while the server has removed it together with the reply.
   */
  question: ChatMessage | null;
}

/** Everything that a chat consists of at one moment: what is stored, what is on its way, what streams in. */
export interface ChatSources {
  /** Oldest first. */
  stored: ChatMessage[];
  pendingMessage: ChatMessage | undefined;
  pendingDraft: PendingDraft | undefined;
  stream: ReplyOutline | undefined;
  ui: ChatUIState | undefined;
  stoppingRequestId: string;
  replacement: ReplyReplacement | null;
  storeFailure: ReplyFailure | undefined;
}

/** What the screen needs to know besides the list itself. */
interface ChatStatus {
  currentRequestId: string;
  storedCopy: ChatMessage | undefined;
  showPending: boolean;
  /** The stored copy now shows in place of the pending message, which can be dropped. */
  isPendingSettled: boolean;
  showTyping: boolean;
  requestInFlight: boolean;
  showStopReply: boolean;
  canStopReply: boolean;
}

export function chatStatus(sources: ChatSources): ChatStatus {
  const { stored, pendingMessage, pendingDraft, stream, ui, stoppingRequestId, replacement } = sources;
  const isTyping = ui?.typing ?? false;
  const currentRequestId =
    stream?.request_id.trim() ||
    stoppingRequestId ||
    pendingMessage?.client_message_id ||
    // A being may take long before its first word. Without a stream, the unanswered question tells which request to
    // stop.
    (isTyping && !replacement ? unansweredRequestId(stored) : "");

  const copyIndex = pendingMessage ? stored.findIndex((message) => isCopyOf(message, pendingMessage)) : -1;
  const streamsForPending = Boolean(stream) && stream?.request_id === pendingMessage?.client_message_id;
  const isAnswered = stored.slice(copyIndex + 1).some(({ role }) => role === "assistant");
  const isPendingSettled = copyIndex >= 0 && (streamsForPending || isAnswered || (!stream && !isTyping));
  const showPending = pendingMessage !== undefined && !isPendingSettled;

  const finalId = stream?.done ? stream.assistant_message_id : "";
  const isFinalStored = Boolean(finalId) && stored.some(({ id, role }) => id === finalId && role === "assistant");
  const requestInFlight =
    Boolean(pendingDraft || isTyping || stream || stoppingRequestId) ||
    (showPending && pendingMessage.delivery_status === "sending");
  const canStopReply = currentRequestId !== "" && !stream?.done;
  return {
    currentRequestId,
    storedCopy: stored[copyIndex],
    showPending,
    isPendingSettled,
    showTyping: (isTyping || stream !== undefined) && (!showPending || replacement !== null) && !isFinalStored,
    requestInFlight,
    showStopReply: canStopReply && requestInFlight,
    canStopReply,
  };
}

function unansweredRequestId(stored: ChatMessage[]): string {
  const newest = stored.at(-1);
  return newest?.role === "user" ? newest.client_message_id : "";
}

function isCopyOf(stored: ChatMessage, pending: ChatMessage): boolean {
  if (stored.role !== "user") return false;
  if (stored.client_message_id) return stored.client_message_id === pending.client_message_id;
  // Older servers store no client id: the attachments' own ids tell as well.
  const sent = new Set(pending.attachments.map((file) => file.client_attachment_id));
  return (
    sent.size > 0 &&
    stored.attachments.length === sent.size &&
    stored.attachments.every((file) => sent.has(file.client_attachment_id))
  );
}

/** The list as the user sees it. Every record keeps its identity, so only rows that changed are drawn again. */
export function mergeMessages(
  stored: ChatMessage[],
  pendingMessage: ChatMessage | undefined,
  storedCopy: ChatMessage | undefined,
  replacement: ReplyReplacement | null,
): ChatMessage[] {
  const hidden = new Set([pendingMessage && storedCopy?.id, replacement?.replacedReplyId]);
  const question = replacement?.question;
  const isOutdated = ({ id, text }: ChatMessage) => id === question?.id && text !== question.text;
  const shown = stored.some((message) => hidden.has(message.id) || isOutdated(message))
    ? stored.filter(({ id }) => !hidden.has(id)).map((message) => (isOutdated(message) ? question! : message))
    : stored;
  const isQuestionGone =
    question && !stored.some(({ id, role }) => id === question.id || (role === "user" && isNewerId(id, question.id)));
  if (!isQuestionGone && !pendingMessage) return shown;
  return [...shown, ...(isQuestionGone ? [question] : []), ...(pendingMessage ? [pendingMessage] : [])];
}

/** True once the new reply is stored or has failed. */
export function isReplacementOver({ replacement, storeFailure, stream, ui, stored }: ChatSources): boolean {
  if (!replacement) return false;
  if (storeFailure) return true;
  const newest = stored.at(-1);
  return !stream && !ui?.typing && newest?.role === "assistant" && newest.id !== replacement.replacedReplyId;
}

const NOT_RETRYABLE: Record<string, string[]> = {
  "phone.asrNoSpeech": [],
  "phone.asrInvalidAudio": [],
  "phone.asrConfiguration": ["contact_support"],
};

/** What a message carries from its last attempt: its picture or its voice couldn't be understood. */
export function storedFailure(message: ChatMessage | undefined): ReplyFailure | undefined {
  const code = message?.caption_error_code || message?.asr_error_code;
  const requestId = message?.caption_request_id || message?.asr_request_id;
  if (!code || !requestId) return undefined;
  const isVoice = code.startsWith("phone.asr");
  const actions = NOT_RETRYABLE[code];
  return {
    type: "error",
    code,
    reason: code,
    support_code: code,
    requestId,
    message: "",
    retryable: !actions,
    failureStage: isVoice ? "voice_asr" : "image_caption",
    actions: actions ?? (isVoice ? ["retry"] : ["retry", "contact_support"]),
  };
}

/** The message whose request failed, if it is among them. */
export function findFailedMessage(failure: ReplyFailure | undefined, messages: ChatMessage[]): ChatMessage | undefined {
  if (!failure?.requestId) return undefined;
  return messages.find(
    (message) =>
      message.role === "user" &&
      [message.client_message_id, message.caption_request_id, message.asr_request_id].includes(failure.requestId),
  );
}
