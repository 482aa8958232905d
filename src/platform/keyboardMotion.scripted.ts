/*
 * Turns the scripted keyboard's steps into one position and one focused input that all components
 * share, then passes each step to the mounted handlers.
 */
import { useLayoutEffect, useRef } from "react";
import { makeMutable } from "react-native-reanimated";
import { scriptedKeyboard } from "./keyboard.scripted";
import type { FocusedInput, KeyboardHandlers } from "./keyboard.types";

const position = { offset: makeMutable(0), progress: makeMutable(0) };
const focusedInput = makeMutable<FocusedInput | null>(null);
const handlers = new Set<{ current: KeyboardHandlers }>();

scriptedKeyboard.follow({
  onStep(step, move) {
    // The start step carries the movement's end state, so writing it here would make the position
    // jump.
    if (step !== "onStart") {
      position.offset.value = -move.height;
      position.progress.value = move.progress;
    }
    for (const handler of [...handlers]) handler.current[step]?.(move);
  },
  onFocus(input) {
    focusedInput.value = input;
  },
});

export function useKeyboardHandlers(own: KeyboardHandlers, _dependencies?: unknown[]): void {
  const latest = useRef(own);
  useLayoutEffect(() => {
    // Refreshed after each render, which is why the dependencies can be ignored.
    latest.current = own;
  });
  useLayoutEffect(() => {
    handlers.add(latest);
    return () => void handlers.delete(latest);
  }, []);
}

export const useKeyboardPosition = () => position;

export const useFocusedInput = () => focusedInput;
