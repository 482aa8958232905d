import { create } from "zustand";
import { textOf, textsOf, type JsonRecord } from "@/core/shared/json";
import { withoutKey } from "@/core/shared/records";
import { systemClock } from "@/platform/clock";

/**
 * A being that is writing several phone messages in a row. The conversation on the screen sets the timers for what
 * happens later.
 */
interface PhoneTypingStateEntry {
  requestId: string;
  stateId: string;
  /** The messages of this burst, in the order the being sent them. */
  sentMessageIds: readonly string[];
  /** The message with which typing ends; "" while the burst goes on. */
  clearAfterMessageId: string;
  lastArrivedMessageId: string;
  /** The typing indicator is hidden until this time, as a person pauses after sending a message. */
  pauseUntil: number;
  typingStarted: boolean;
  visible: boolean;
}

type Entries = Readonly<Record<string, PhoneTypingStateEntry>>;

interface PhoneTypingState {
  byBeingId: Entries;
  /** Takes the content of a `phone_mode_typing` message. */
  applyEvent(content: JsonRecord): void;
  /** Takes the ids of the being's phone messages that are in the local database. */
  reconcileMessages(beingId: string, messageIds: readonly string[]): void;
  clearBeing(beingId: string, requestId?: string): void;
  reset(): void;
}

export const usePhoneTypingState = create<PhoneTypingState>()((set) => ({
  byBeingId: {},
  applyEvent: (content) =>
    set(({ byBeingId }) => ({ byBeingId: withTypingEvent(byBeingId, content, systemClock.now()) })),
  reconcileMessages: (beingId, messageIds) =>
    set(({ byBeingId }) => {
      const entry = byBeingId[beingId.trim()];
      if (!entry) return {};
      const next = withArrivedMessages(entry, messageIds, systemClock.now());
      return next === entry ? {} : { byBeingId: { ...byBeingId, [beingId.trim()]: next } };
    }),
  clearBeing: (beingId, requestId) =>
    set(({ byBeingId }) => {
      const isOther = requestId !== undefined && byBeingId[beingId.trim()]?.requestId !== requestId.trim();
      return isOther ? {} : { byBeingId: withoutKey(byBeingId, beingId.trim()) };
    }),
  reset: () => set({ byBeingId: {} }),
}));

function withTypingEvent(entries: Entries, content: JsonRecord, now: number): Entries {
  const beingId = textOf(content.being_id).trim();
  const stateId = textOf(content.state_id).trim();
  const requestId = textOf(content.request_id).trim();
  const clearAfterMessageId = textOf(content.clear_after_message_id).trim();
  if (!beingId) return entries;
  const entry = entries[beingId];

  if (content.active !== true && !clearAfterMessageId) {
    return stateId && stateId !== entry?.stateId ? entries : withoutKey(entries, beingId);
  }
  if (!stateId) return entries;

  const sameBurst = entry?.requestId === requestId ? entry : undefined;
  const sentMessageIds = [...new Set([...(sameBurst?.sentMessageIds ?? []), ...textsOf(content.sent_message_ids)])];
  const pauseUntil = sameBurst?.pauseUntil ?? 0;
  const sameState = entry?.stateId === stateId ? entry : undefined;
  const typing =
    content.active === true
      ? { clearAfterMessageId: "", typingStarted: true, visible: pauseUntil <= now }
      : {
          clearAfterMessageId,
          typingStarted: sameState?.typingStarted ?? false,
          visible: sameState?.visible ?? false,
        };
  const lastArrivedMessageId = sameBurst?.lastArrivedMessageId ?? "";
  return { ...entries, [beingId]: { requestId, stateId, sentMessageIds, lastArrivedMessageId, pauseUntil, ...typing } };
}

function withArrivedMessages(entry: PhoneTypingStateEntry, messageIds: readonly string[], now: number) {
  const arrived = new Set(messageIds);
  const lastArrivedMessageId = entry.sentMessageIds.findLast((id) => arrived.has(id)) ?? "";
  const isNews = lastArrivedMessageId !== "" && lastArrivedMessageId !== entry.lastArrivedMessageId;
  const pauseUntil = isNews ? now + 500 + Math.floor(Math.random() * 1_001) : entry.pauseUntil;
  const typingStarted = entry.typingStarted && !arrived.has(entry.clearAfterMessageId);
  const next = {
    ...entry,
    lastArrivedMessageId,
    pauseUntil,
    typingStarted,
    visible: typingStarted && pauseUntil <= now,
  };
  const changed = (["lastArrivedMessageId", "pauseUntil", "typingStarted", "visible"] as const).some(
    (name) => next[name] !== entry[name],
  );
  return changed ? next : entry;
}
