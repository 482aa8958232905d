import { useGenericKeyboardHandler, useKeyboardContext } from "react-native-keyboard-controller";
import type { SharedValue } from "react-native-reanimated";
import type { FocusedInput, KeyboardHandlers } from "./keyboard.types";

// The keyboard as the UI thread sees it, frame by frame.

export function useKeyboardHandlers(handlers: KeyboardHandlers, dependencies?: unknown[]): void {
  useGenericKeyboardHandler(handlers, dependencies);
}

/** `offset` is the keyboard's current height, negative while it covers the screen. */
export function useKeyboardPosition(): { offset: SharedValue<number>; progress: SharedValue<number> } {
  const { height, progress } = useKeyboardContext().reanimated;
  return { offset: height, progress };
}

export function useFocusedInput(): SharedValue<FocusedInput | null> {
  return useKeyboardContext().layout as SharedValue<FocusedInput | null>;
}
