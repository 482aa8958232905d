import { useEffect, useRef, useState } from "react";
import { systemClock } from "@/platform/clock";

/** The least time between two phases of typing, so that the indicator doesn't flicker between messages. */
const GAP_MS = 1_000;

interface TypingInput {
  /** Identifies the chat. In another chat the gap starts anew. */
  scope: string;
  enabled: boolean;
  isOn: boolean;
  /** A reply made anew shows its typing without the gap. */
  atOnce: boolean;
}

/** Whether the typing indicator is visible. It returns at the earliest a second after it disappeared. */
export function useTypingState({ scope, enabled, isOn, atOnce }: TypingInput): boolean {
  const wasOn = useRef(false);
  const endedAt = useRef(0);
  const [visibleIn, setVisibleIn] = useState<string | null>(null);

  useEffect(() => {
    endedAt.current = 0;
    setVisibleIn(null);
  }, [scope]);

  useEffect(() => {
    if (!enabled) return;
    if (wasOn.current && !isOn) endedAt.current = systemClock.now();
    wasOn.current = isOn;
    if (!isOn) {
      setVisibleIn(null);
      return;
    }
    const wait = endedAt.current && !atOnce ? endedAt.current + GAP_MS - systemClock.now() : 0;
    const timer = wait > 0 ? systemClock.setTimeout(() => setVisibleIn(scope), wait) : undefined;
    if (wait <= 0) setVisibleIn(scope);
    return () => systemClock.clearTimeout(timer);
  }, [enabled, isOn, atOnce, scope]);

  return isOn && visibleIn === scope;
}
