import { create } from "zustand";
import { textOf, type JsonRecord } from "@/core/shared/json";
import { withoutKey } from "@/core/shared/records";
import { systemClock } from "@/platform/clock";

const PHONE_OUTPUT_STATE_TTL_MS = 5_000;

/** The short line that a being shows on the phone while it is busy. */
interface PhoneOutputStateEntry {
  requestId: string;
  stateId: string;
  text: string;
  /** The line disappears when this phone message arrives; "" if only time ends it. */
  clearAfterMessageId: string;
  expiresAt: number;
}

type Entries = Readonly<Record<string, PhoneOutputStateEntry>>;

interface PhoneOutputState {
  byBeingId: Entries;
  /** Takes the content of a `phone_mode_state` message. */
  applyEvent(content: JsonRecord): void;
  clearBeing(beingId: string): void;
  clearState(beingId: string, stateId: string): void;
  clearRequest(beingId: string, requestId: string): void;
  reset(): void;
}

export const usePhoneOutputState = create<PhoneOutputState>()((set) => {
  const clearWhere = (beingId: string, matches: (entry: PhoneOutputStateEntry) => boolean) =>
    set(({ byBeingId }) => {
      const entry = byBeingId[beingId.trim()];
      return entry && matches(entry) ? { byBeingId: withoutKey(byBeingId, beingId.trim()) } : {};
    });
  return {
    byBeingId: {},
    applyEvent: (content) =>
      set(({ byBeingId }) => ({ byBeingId: withOutputEvent(byBeingId, content, systemClock.now()) })),
    clearBeing: (beingId) => clearWhere(beingId, () => true),
    clearState: (beingId, stateId) => clearWhere(beingId, (entry) => entry.stateId === stateId.trim()),
    clearRequest: (beingId, requestId) => clearWhere(beingId, (entry) => entry.requestId === requestId.trim()),
    reset: () => set({ byBeingId: {} }),
  };
});

function withOutputEvent(entries: Entries, content: JsonRecord, now: number): Entries {
  const beingId = textOf(content.being_id).trim();
  const stateId = textOf(content.state_id).trim();
  if (!beingId) return entries;
  if (content.active === true) {
    const text = textOf(content.text).trim();
    if (!stateId || !text) return entries;
    const requestId = textOf(content.request_id).trim();
    const expiresAt = now + PHONE_OUTPUT_STATE_TTL_MS;
    return { ...entries, [beingId]: { requestId, stateId, text, clearAfterMessageId: "", expiresAt } };
  }
  const entry = entries[beingId];
  if (!entry || (stateId && stateId !== entry.stateId)) return entries;
  const clearAfterMessageId = textOf(content.clear_after_message_id).trim();
  if (!clearAfterMessageId) return withoutKey(entries, beingId);
  return { ...entries, [beingId]: { ...entry, clearAfterMessageId } };
}
