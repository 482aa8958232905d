import { create } from "zustand";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { systemClock } from "@/platform/clock";

export type RealtimeConnectionState = "idle" | "connecting" | "connected" | "closed";

/** A reply's whole state so far: a later message replaces an earlier one. */
export interface AssistantStream {
  type: "assistant_stream";
  chat_id: string;
  being_id: string;
  request_id: string;
  assistant_message_id?: string;
  text: string;
  done: boolean;
  user_canceled?: boolean;
  thinking?: string;
  thinking_duration_ms?: number;
  reasoning_enabled?: boolean;
  recall_count?: number;
  memory_level?: string;
  retrying?: boolean;
  retry_attempt?: number;
  retry_max_attempts?: number;
  required_revision?: number | string;
}

export interface ChatUIState {
  typing: boolean;
  typing_text?: string;
}

export interface RealtimeError {
  type: "error";
  code: string;
  reason?: string;
  support_code?: string;
  actions?: string[];
  request_target?: string;
  request_id?: string;
  chat_id?: string;
  being_id?: string;
  message?: string;
  message_persisted?: boolean;
  retryable?: boolean;
  failure_stage?: string;
  content_categories?: string[];
}

/** A failed chat request as the chat shows it. */
export interface ReplyFailure extends Omit<RealtimeError, "message" | "retryable"> {
  requestId: string;
  message: string;
  retryable: boolean;
  failureStage: string;
}

interface RealtimeWarning {
  code: string;
  request_id: string;
}

type SendEvent = (content: { type: string } & Record<string, unknown>) => boolean;

interface RealtimeState {
  connectionState: RealtimeConnectionState;
  lastError: string;
  warning: RealtimeWarning | null;
  lastWarningRequestId: string;
  errorByChatId: Record<string, string>;
  replyFailureByChatId: Record<string, ReplyFailure>;
  uiByChatId: Record<string, ChatUIState>;
  streamByChatId: Record<string, AssistantStream>;
  /**
   * The newest piece of each chat's last reply. It is kept after the stream has ended, so that text the user has read
   * stays on the screen.
   */
  lastPieceByChatId: Record<string, AssistantStream>;
  stoppingRequestIdByChatId: Record<string, string>;
  /** The message being sent in each chat, until the server's copy is stored on the device. */
  pendingUserMessageByChatId: Record<string, ChatMessage>;
  pendingNewChatMessage: ChatMessage | null;
  /** Texts that the server didn't keep, for the composer to take back. */
  failedDraftByChatId: Record<string, string>;
  sendEvent: SendEvent | null;
}

interface RealtimeActions {
  setConnectionState(state: RealtimeConnectionState): void;
  setLastError(text: string): void;
  setSendEvent(send: SendEvent | null): void;
  receiveWarning(warning: RealtimeWarning): void;
  dismissWarning(): void;
  setChatError(chatId: string, text: string): void;
  setReplyFailure(chatId: string, failure: ReplyFailure | null): void;
  setChatUI(chatId: string, ui: ChatUIState): void;
  setChatStream(chatId: string, stream: AssistantStream | null): void;
  clearChatStream(chatId: string, requestId: string): void;
  beginChatReplyStopping(chatId: string, requestId: string): boolean;
  clearChatReplyStopping(chatId: string, requestId: string): void;
  setPendingUserMessage(chatId: string, message: ChatMessage | null): void;
  /** Removes the message only if it belongs to this request: the chat may already be sending a later one. */
  clearPendingUserMessage(chatId: string, requestId: string): void;
  setPendingNewChatMessage(message: ChatMessage | null): void;
  setFailedDraft(chatId: string, text: string | null): void;
  /**
   * Clears what the server sends again on every connection. Otherwise a lost connection could leave a being typing for
   * ever.
   */
  resetLiveState(): void;
  resetRealtime(): void;
}

const initialState: RealtimeState = {
  connectionState: "idle",
  lastError: "",
  warning: null,
  lastWarningRequestId: "",
  errorByChatId: {},
  replyFailureByChatId: {},
  uiByChatId: {},
  streamByChatId: {},
  lastPieceByChatId: {},
  stoppingRequestIdByChatId: {},
  pendingUserMessageByChatId: {},
  pendingNewChatMessage: null,
  failedDraftByChatId: {},
  sendEvent: null,
};

type ByChat = { [Key in keyof RealtimeState]: Key extends `${string}ByChatId` ? Key : never }[keyof RealtimeState];

/** The live state of every chat that isn't in the database yet. Never stored; emptied when the session ends. */
export const useCompanionRealtimeStore = create<RealtimeState & RealtimeActions>()((set, get) => {
  function put<Field extends ByChat>(field: Field, chatId: string, value: RealtimeState[Field][string] | null | "") {
    const entries = get()[field];
    // Skips updates that change nothing, so that no screen draws again.
    if (value ? entries[chatId] === value : !(chatId in entries)) return;
    const { [chatId]: _previous, ...others } = entries;
    set({ [field]: value ? { ...others, [chatId]: value } : others } as Partial<RealtimeState>);
  }

  return {
    ...initialState,
    setConnectionState: (connectionState) => set({ connectionState }),
    setLastError: (lastError) => set({ lastError }),
    setSendEvent: (sendEvent) => set({ sendEvent }),

    receiveWarning(warning) {
      if (warning.request_id === get().lastWarningRequestId) return;
      set({ warning, lastWarningRequestId: warning.request_id });
    },
    dismissWarning: () => set({ warning: null }),

    setChatError: (chatId, text) => put("errorByChatId", chatId, text),
    setReplyFailure: (chatId, failure) => put("replyFailureByChatId", chatId, failure),
    setChatUI: (chatId, ui) => put("uiByChatId", chatId, ui),

    setChatStream(chatId, stream) {
      const current = get().streamByChatId[chatId];
      if (stream && current && !isAccepted(stream, current)) return;
      put("streamByChatId", chatId, stream);
      if (stream) put("lastPieceByChatId", chatId, stream);
    },
    clearChatStream(chatId, requestId) {
      if (get().streamByChatId[chatId]?.request_id === requestId) put("streamByChatId", chatId, null);
    },

    beginChatReplyStopping(chat, request) {
      const [chatId, requestId] = [chat.trim(), request.trim()];
      if (!chatId || !requestId || get().stoppingRequestIdByChatId[chatId]) return false;
      put("stoppingRequestIdByChatId", chatId, requestId);
      return true;
    },
    clearChatReplyStopping(chat, request) {
      const chatId = chat.trim();
      if (get().stoppingRequestIdByChatId[chatId] === request.trim()) put("stoppingRequestIdByChatId", chatId, null);
    },

    setPendingUserMessage: (chatId, message) => put("pendingUserMessageByChatId", chatId, message),
    clearPendingUserMessage(chatId, requestId) {
      const shown = get().pendingUserMessageByChatId[chatId];
      if (shown?.client_message_id === requestId) put("pendingUserMessageByChatId", chatId, null);
    },
    setPendingNewChatMessage: (pendingNewChatMessage) => set({ pendingNewChatMessage }),
    setFailedDraft: (chatId, text) => put("failedDraftByChatId", chatId, text),
    resetLiveState: () => set({ uiByChatId: {}, streamByChatId: {}, stoppingRequestIdByChatId: {} }),
    resetRealtime: () => set(initialState),
  };
});

/** A late piece never replaces the end of its reply, and no reply displaces one that is still running. */
function isAccepted(next: AssistantStream, current: AssistantStream): boolean {
  return next.request_id === current.request_id ? next.done || !current.done : current.done;
}

/** The message as the chat shows it while it is on its way. */
export function buildPendingUserMessage(
  clientMessageId: string,
  beingId: string,
  chatId: string,
  text: string,
  drafts: readonly ChatAttachmentDraft[],
): ChatMessage {
  return {
    id: `pending-${clientMessageId}`,
    client_message_id: clientMessageId,
    being_id: beingId,
    chat_id: chatId,
    text,
    role: "user",
    model_display_name: "",
    caption_error_code: "",
    caption_request_id: "",
    asr_error_code: "",
    asr_request_id: "",
    thinking: "",
    thinking_duration_ms: 0,
    recall_count: 0,
    memory_level: "off",
    attachments: drafts.map((draft) => ({
      id: `pending-${draft.clientAttachmentId}`,
      client_attachment_id: draft.clientAttachmentId,
      file_name: draft.fileName,
      mime_type: draft.mimeType,
      size: draft.size,
      content_sha256: "",
      local_uri: draft.uri,
      ...(draft.durationMs && { duration_ms: draft.durationMs }),
    })),
    created_at: systemClock.now(),
    delivery_status: "sending",
  };
}
