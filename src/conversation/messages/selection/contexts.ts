import { createContext, useContext, useSyncExternalStore } from "react";

type MessageSelection = {
  /** False disables the system's text selection and clears the current one. */
  selectable: boolean;
  /** True while text of this message is selected. */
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

/** Tells the surrounding list which messages contain a selection. Each message identifies itself by its own token. */
export const MessageViewportSelection = createContext<(token: object, active: boolean) => void>(() => {});

type Visibility = { subscribe: (listener: () => void) => () => void; getSnapshot: () => boolean };

export const MessageViewportVisibility = createContext<Visibility | undefined>(undefined);

const never: Visibility = { subscribe: () => () => {}, getSnapshot: () => false };

/** Whether the row around can be seen; false outside a message list. */
export function useMessageViewportVisible(): boolean {
  const { subscribe, getSnapshot } = useContext(MessageViewportVisibility) ?? never;
  return useSyncExternalStore(subscribe, getSnapshot, getSnapshot);
}
