import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";

/** What streams in of a reply. Only its own row asks for it: with every piece all else would be drawn anew, too. */
export function useStreamingReply(chatId: string, requestId: string) {
  const lastPiece = useCompanionRealtimeStore((state) => state.lastPieceByChatId[chatId]);
  const typingText = useCompanionRealtimeStore((state) => state.uiByChatId[chatId]?.typing_text);
  // One that has no piece yet must not show the words of the reply before it.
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
