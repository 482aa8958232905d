import { useEffect, useMemo } from "react";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { usePhoneTypingState } from "@/data/realtime/phoneTypingState";
import { systemClock } from "@/platform/clock";

/** Whether the being is typing. The indicator pauses after each message, as if a person were typing. */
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
