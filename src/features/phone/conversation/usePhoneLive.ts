import { useEffect, useMemo, useReducer } from "react";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { usePhoneOutputState } from "@/data/realtime/phoneOutputState";
import { usePhoneTypingState } from "@/data/realtime/phoneTypingState";
import { systemClock } from "@/platform/clock";

/** Whether the being types. The indicator rests for a moment after each of its messages, as a person does. */
export function usePhoneTyping(beingId: string, messages: readonly PhoneModeMessage[]): boolean {
  const entry = usePhoneTypingState((state) => state.byBeingId[beingId]);
  const ids = useMemo(() => messages.map(({ id }) => id), [messages]);
  useEffect(() => {
    const { reconcileMessages } = usePhoneTypingState.getState();
    const read = () => usePhoneTypingState.getState().byBeingId[beingId];
    if (!entry) return;
    reconcileMessages(beingId, ids);
    const now = read();
    const rest = (now?.pauseUntil ?? 0) - systemClock.now();
    if (!now || ids.includes(now.clearAfterMessageId) || rest <= 0) return;
    const timer = systemClock.setTimeout(() => read() === now && reconcileMessages(beingId, ids), rest);
    return () => systemClock.clearTimeout(timer);
  }, [beingId, entry, ids]);
  return entry?.visible ?? false;
}

/** What the being says to itself while it is busy; it goes by itself, or with the message that it led to. */
export function useMurmur(beingId: string, messages: readonly PhoneModeMessage[]) {
  const entry = usePhoneOutputState((state) => state.byBeingId[beingId]);
  const hasArrived =
    Boolean(entry?.clearAfterMessageId) && messages.some(({ id }) => id === entry?.clearAfterMessageId);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!entry) return;
    const clear = () => {
      usePhoneOutputState.getState().clearState(beingId, entry.stateId);
      redraw();
    };
    if (hasArrived) return clear();
    const timer = systemClock.setTimeout(clear, Math.max(0, entry.expiresAt - systemClock.now()));
    return () => systemClock.clearTimeout(timer);
  }, [beingId, entry, hasArrived]);
  return entry && !hasArrived && entry.expiresAt > systemClock.now() ? entry : undefined;
}
