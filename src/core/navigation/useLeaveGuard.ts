import { usePreventRemove } from "expo-router";
import { useState } from "react";

/**
 * Holds back whatever would take a screen with unsaved changes away, until the user has decided. In the middle of a save,
 * whose end decides what there is to ask, it does so without a question.
 */
export function useLeaveGuard(hasChanges: boolean, isSaving = false) {
  const [isLeaving, setLeaving] = useState(false);
  const [held, setHeld] = useState<{ repeat(): void } | null>(null);
  const release = usePreventRemove(hasChanges && !isLeaving, (attempt) => {
    if (!isSaving) setHeld(attempt);
  });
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
  };
}
