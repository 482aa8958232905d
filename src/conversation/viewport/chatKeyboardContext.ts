import { createContext } from "react";
import type { SharedValue } from "react-native-reanimated";

/** The band at the bottom of a conversation that the composer and the keyboard cover; it moves on the UI thread. */
type ChatKeyboardContextValue = {
  bottomInset: SharedValue<number>;
  extraInset: SharedValue<number>;
  /** 0 closed to 1 open. */
  progress: SharedValue<number>;
  /** The composer has been measured. */
  ready: SharedValue<boolean>;
  /** From the layout's bottom edge to the window's. */
  bottomOffset: number;
};

export const ChatKeyboardContext = createContext<ChatKeyboardContextValue | undefined>(undefined);
