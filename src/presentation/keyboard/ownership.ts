import { createContext, useMemo, useState } from "react";

export type KeyboardOwnership = {
  /** From now on the caller moves with the keyboard itself, until it calls the returned function. */
  acquire: () => () => void;
};

/** The keyboard of the enclosing window: the app's own or that of a modal. */
export const KeyboardLayoutOwnership = createContext<KeyboardOwnership | null>(null);

export function useKeyboardLayoutOwnership(): { ownership: KeyboardOwnership; chatOwnsKeyboard: boolean } {
  const [owners, setOwners] = useState(0);
  const ownership = useMemo(
    () => ({
      acquire() {
        let owns = true;
        setOwners((count) => count + 1);
        return () => {
          if (owns) setOwners((count) => count - 1);
          owns = false;
        };
      },
    }),
    [],
  );
  return { ownership, chatOwnsKeyboard: owners > 0 };
}
