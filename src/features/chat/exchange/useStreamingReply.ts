import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";

/**
 * The text and state of a streaming reply. Only the reply's own row may use this: it causes a redraw with every piece.
 */
export function useStreamingReply(chatId: string, requestId: string) {
  const lastPiece = useCompanionRealtimeStore((state) => state.lastPieceByChatId[chatId]);
  const typingText = useCompanionRealtimeStore((state) => state.uiByChatId[chatId]?.typing_text);
  // Until this reply's first piece arrives, `lastPiece` still belongs to the previous reply.
  const piece = lastPiece?.request_id === requestId ? lastPiece : undefined;
  return {
    typingText: ((piece?.text || typingText) ?? "").trim(),
    typingThinking: piece?.thinking ?? "",
    typingThinkingDurationMS: piece?.thinking_duration_ms ?? 0,
    typingReasoningEnabled: piece?.reasoning_enabled ?? false,
    typingRecallCount: piece?.recall_count ?? 0,
    typingMemoryLevel: piece?.memory_level || "off",
    retrying: piece?.retrying ?? false,
    retryAttempt: piece?.retry_attempt ?? 0,
    retryMaxAttempts: piece?.retry_max_attempts ?? 0,
  };
}
