import { findNodeHandle, Keyboard, type HostInstance, type KeyboardEvent } from "react-native";
import {
  KeyboardController,
  KeyboardControllerNative,
  KeyboardEvents,
  useKeyboardState,
} from "react-native-keyboard-controller";
import type { KeyboardListener, WindowFrame } from "./keyboard.types";

/** Reports the keyboard to everything below it, modal windows included. */
export { KeyboardProvider } from "react-native-keyboard-controller";

export function useKeyboardVisible(): boolean {
  // A floating keyboard has a height of 0 and covers nothing.
  return useKeyboardState((state) => state.isVisible && state.height > 0);
}

/** Whether the user is writing a text. Browsers differ: they may show no keyboard. */
export const useIsWriting = useKeyboardVisible;

let transitioning = false;
for (const [event, moving] of [
  ["keyboardWillShow", true],
  ["keyboardWillHide", true],
  ["keyboardDidShow", false],
  ["keyboardDidHide", false],
] as const) {
  KeyboardEvents.addListener(event, () => {
    transitioning = moving;
  });
}

export const isKeyboardTransitioning = () => transitioning;

export function dismissKeyboard(): void {
  void KeyboardController.dismiss();
}

export function subscribeKeyboard({ onShown, onHidden }: KeyboardListener): () => void {
  const frame = ({ endCoordinates, duration }: KeyboardEvent) => ({
    height: endCoordinates.height,
    screenY: endCoordinates.screenY,
    duration,
  });
  const subscriptions = [
    Keyboard.addListener("keyboardDidShow", (event) => onShown?.(frame(event))),
    Keyboard.addListener("keyboardDidHide", (event) => onHidden?.(frame(event))),
  ];
  return () => subscriptions.forEach((subscription) => subscription.remove());
}

/** `view` is a view or the native id of a text input, as in `KeyboardMove.target`. */
export async function measureInWindow(view: HostInstance | number | null): Promise<WindowFrame | undefined> {
  const id = typeof view === "number" ? view : findNodeHandle(view);
  // A view that has gone meanwhile can't be measured.
  return id ? KeyboardControllerNative.viewPositionInWindow(id).catch(() => undefined) : undefined;
}
