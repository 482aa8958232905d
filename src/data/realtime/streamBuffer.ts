import { systemClock } from "@/platform/clock";
import type { AssistantStream } from "./realtimeStore";

/** Passes on at most one piece per chat and frame, the newest; the end of a reply never waits. */
export function createStreamBuffer(publish: (stream: AssistantStream) => void) {
  const buffered = new Map<string, AssistantStream>();
  let frame: number | null = null;

  function flush() {
    if (frame !== null) systemClock.cancelFrame(frame);
    frame = null;
    const streams = [...buffered.values()];
    buffered.clear();
    streams.forEach(publish);
  }

  /** Drops the waiting pieces: of one request, of one chat, or all. */
  function cancel(chatId?: string, requestId?: string) {
    if (chatId === undefined) buffered.clear();
    else if (!requestId || buffered.get(chatId)?.request_id === requestId) buffered.delete(chatId);
    if (buffered.size === 0 && frame !== null) {
      systemClock.cancelFrame(frame);
      frame = null;
    }
  }

  return {
    add(stream: AssistantStream) {
      if (stream.done) {
        cancel(stream.chat_id, stream.request_id);
        publish(stream);
        return;
      }
      buffered.set(stream.chat_id, stream);
      frame ??= systemClock.requestFrame(flush);
    },
    requestOf: (chatId: string) => buffered.get(chatId)?.request_id,
    flush,
    cancel,
  };
}
