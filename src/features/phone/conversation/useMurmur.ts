import { useEffect, useReducer } from "react";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { usePhoneOutputState } from "@/data/realtime/phoneOutputState";
import { systemClock } from "@/platform/clock";

/**
 * What the being says to itself while it is busy. It disappears after a time, or when the message to which it led
 * arrives.
 */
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
