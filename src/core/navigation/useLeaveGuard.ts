import { useIsFocused, usePreventRemove } from "expo-router";
import { useState } from "react";

/**
 * Holds back every navigation that would remove a screen with unsaved changes, until the user has decided. A screen
 * behind another one is removed without asking: the user couldn't tell what the question is about.
 */
export function useLeaveGuard(hasChanges: boolean) {
  const isInFront = useIsFocused();
  const [isLeaving, setLeaving] = useState(false);
  const [held, setHeld] = useState<{ repeat(): void } | null>(null);
  // If the screen is still there after its changes are gone, it must ask again about the next changes.
  if (isLeaving && !hasChanges) setLeaving(false);
  const release = usePreventRemove(hasChanges && isInFront && !isLeaving, setHeld);
  return {
    /** True while the user has to be asked what to do with the changes. */
    isAsking: held !== null,
    stay: () => setHeld(null),
    /** Leaves the screen: continues the navigation that was held back, or calls `goBack` if there was none. */
    leave(goBack: () => void) {
      setLeaving(true);
      setHeld(null);
      if (held) return held.repeat();
      release();
      goBack();
    },
    /**
     * For steps that give up the changes but stay on the screen, such as choosing another tab. Without changes `goOn`
     * is called at once, otherwise after the user has agreed.
     */
    ask(goOn: () => void) {
      if (hasChanges) setHeld({ repeat: goOn });
      else goOn();
    },
  };
}
