import { useIsFocused, usePreventRemove } from "expo-router";
import { useState } from "react";

/**
 * Holds back whatever would take a screen away that has something to lose, until the user has decided. A screen behind
 * another one goes without a question, which nobody would understand there.
 */
export function useLeaveGuard(hasChanges: boolean) {
  const isInFront = useIsFocused();
  const [isLeaving, setLeaving] = useState(false);
  const [held, setHeld] = useState<{ repeat(): void } | null>(null);
  // Whoever stays after all is asked about the next changes, too.
  if (isLeaving && !hasChanges) setLeaving(false);
  const release = usePreventRemove(hasChanges && isInFront && !isLeaving, setHeld);
  return {
    /** The user was about to leave: ask what becomes of the changes. */
    isAsking: held !== null,
    stay: () => setHeld(null),
    /** Lets the screen go, to where the user was heading or else by `goBack`. */
    leave(goBack: () => void) {
      setLeaving(true);
      setHeld(null);
      if (held) return held.repeat();
      release();
      goBack();
    },
    /** For ways that leave the changes but not the screen, as another tab: goes on, or asks first. */
    ask(goOn: () => void) {
      if (hasChanges) setHeld({ repeat: goOn });
      else goOn();
    },
  };
}
