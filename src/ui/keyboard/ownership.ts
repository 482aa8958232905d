import { createContext, useContext, useLayoutEffect, useMemo, useState } from "react";
import { useSharedValue, type SharedValue } from "react-native-reanimated";
import { useScreenFocused } from "@/slots/seam/screenFocus";

type KeyboardOwnership = {
  /** From now on the caller moves with the keyboard itself, until it calls the returned function. */
  acquire: () => () => void;
  /** How much of the window's lower end a composer with the keyboard, a footer or a sheet covers: toasts stay above it. */
  covered: SharedValue<number>;
  /** How much more an open menu covers. */
  coveredByMenu: SharedValue<number>;
};

/** The keyboard of the enclosing window: the app's own or that of a modal. */
export const KeyboardLayoutOwnership = createContext<KeyboardOwnership | null>(null);

export function useKeyboardLayoutOwnership(): { ownership: KeyboardOwnership; chatOwnsKeyboard: boolean } {
  const [owners, setOwners] = useState(0);
  const covered = useSharedValue(0);
  const coveredByMenu = useSharedValue(0);
  const ownership = useMemo(
    () => ({
      covered,
      coveredByMenu,
      acquire() {
        let owns = true;
        setOwners((count) => count + 1);
        return () => {
          if (owns) setOwners((count) => count - 1);
          owns = false;
        };
      },
    }),
    [covered, coveredByMenu],
  );
  return { ownership, chatOwnsKeyboard: owners > 0 };
}

/** Keeps toasts above a menu that stands on a composer: 0 while there is none. */
export function useToastsAboveMenu(height: number): void {
  const covered = useContext(KeyboardLayoutOwnership)?.coveredByMenu;
  const isInFront = useScreenFocused();
  useLayoutEffect(() => {
    if (!covered || !isInFront) return;
    covered.value = height;
    return () => void (covered.value = 0);
  }, [covered, isInFront, height]);
}
