import { createContext, useContext, useSyncExternalStore } from "react";

type MessageSelection = {
  /** False ends what the system has selected, and lets it select nothing. */
  selectable: boolean;
  /** A text of the message is being selected. */
  active: boolean;
  change?: (active: boolean) => void;
  /** A finger rests on the message. */
  pressed: boolean;
  press?: (pressed: boolean) => void;
};

export const MessageSelectionContext = createContext<MessageSelection>({
  selectable: true,
  active: false,
  pressed: false,
});

/** Tells the list around which of its messages hold an open selection; each message brings a token of its own. */
export const MessageViewportSelection = createContext<(token: object, active: boolean) => void>(() => {});

type Visibility = { subscribe: (listener: () => void) => () => void; getSnapshot: () => boolean };

export const MessageViewportVisibility = createContext<Visibility | undefined>(undefined);

const never: Visibility = { subscribe: () => () => {}, getSnapshot: () => false };

/** Whether the row around can be seen; false outside a message list. */
export function useMessageViewportVisible(): boolean {
  const { subscribe, getSnapshot } = useContext(MessageViewportVisibility) ?? never;
  return useSyncExternalStore(subscribe, getSnapshot, getSnapshot);
}
