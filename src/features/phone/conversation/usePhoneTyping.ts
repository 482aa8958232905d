import { useEffect, useMemo } from "react";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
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
