import { useSyncExternalStore, type ReactNode } from "react";
import { Dimensions, Keyboard, type HostInstance } from "react-native";
import { systemClock, type Clock } from "./clock";
import type { FocusedInput, KeyboardHandlers, KeyboardListener, KeyboardMove, WindowFrame } from "./keyboard.types";

// Browsers and tests have no software keyboard. This one moves on command, frame by frame, like a phone's keyboard.

interface MotionListener {
  onStep: (step: keyof KeyboardHandlers, move: KeyboardMove) => void;
  onFocus: (input: FocusedInput | null) => void;
}

const listeners = new Set<KeyboardListener>();
const motionListeners = new Set<MotionListener>();
const visibilityListeners = new Set<() => void>();

let clock: Clock = systemClock;
let height = 0;
let openHeight = 0;
let visible = false;
let focusedInput: FocusedInput | null = null;
let frameRequest: number | undefined;
let finishMove: (() => void) | undefined;

function tell(step: keyof KeyboardHandlers, move: KeyboardMove): void {
  for (const listener of [...motionListeners]) listener.onStep(step, move);
}

function setVisible(next: boolean): void {
  visible = next;
  for (const listener of [...visibilityListeners]) listener();
}

/** Resolves when the keyboard has arrived or a newer movement has replaced this one. */
function moveTo(target: number, duration: number): Promise<void> {
  if (frameRequest !== undefined) clock.cancelFrame(frameRequest);
  finishMove?.();
  if (target > 0) {
    openHeight = target;
    setVisible(true);
  }
  const from = height;
  const startedAt = clock.now();
  const moveAt = (now: number): KeyboardMove => ({
    height: now,
    progress: openHeight > 0 ? Math.min(now / openHeight, 1) : 0,
    duration,
    target: focusedInput?.target ?? -1,
  });
  tell("onStart", moveAt(target));
  return new Promise((resolve) => {
    finishMove = resolve;
    const step = () => {
      const share = duration > 0 ? Math.min((clock.now() - startedAt) / duration, 1) : 1;
      height = from + (target - from) * share;
      tell("onMove", moveAt(height));
      frameRequest = share < 1 ? clock.requestFrame(step) : undefined;
      if (share < 1) return;
      finishMove = undefined;
      tell("onEnd", moveAt(height));
      const frame = { height, screenY: Dimensions.get("window").height - height, duration };
      for (const listener of [...listeners]) (height > 0 ? listener.onShown : listener.onHidden)?.(frame);
      if (height === 0) setVisible(false);
      resolve();
    };
    frameRequest = clock.requestFrame(step);
  });
}

export const scriptedKeyboard = {
  show: (keyboardHeight: number, duration = 250) => moveTo(keyboardHeight, duration),
  hide: (duration = 250) => moveTo(0, duration),
  /** The text input that the keyboard writes to. */
  focus(input: FocusedInput | null) {
    focusedInput = input;
    for (const listener of [...motionListeners]) listener.onFocus(input);
    for (const listener of [...visibilityListeners]) listener();
  },
  /** Uses this clock for all further movements. */
  useClock(next: Clock) {
    clock = next;
  },
  /** Calls the listener for every step of the keyboard's movements. */
  follow(listener: MotionListener): () => void {
    motionListeners.add(listener);
    return () => void motionListeners.delete(listener);
  },
};

export const KeyboardProvider = ({ children }: { children?: ReactNode }) => children;

const isVisible = () => visible;
const subscribeVisibility = (changed: () => void) => {
  visibilityListeners.add(changed);
  return () => void visibilityListeners.delete(changed);
};

export const useKeyboardVisible = (): boolean => useSyncExternalStore(subscribeVisibility, isVisible, isVisible);
const isWriting = () => visible || focusedInput !== null;
export const useIsWriting = (): boolean => useSyncExternalStore(subscribeVisibility, isWriting, isWriting);

export const isKeyboardTransitioning = () => frameRequest !== undefined;

export function dismissKeyboard(): void {
  Keyboard.dismiss();
  if (visible) void moveTo(0, 250);
}

export function subscribeKeyboard(listener: KeyboardListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Without a layout, only the focused input's position is known: the script sets it. */
export async function measureInWindow(view: HostInstance | number | null): Promise<WindowFrame | undefined> {
  if (!focusedInput || view !== focusedInput.target) return undefined;
  const { absoluteX: x, absoluteY: y, width, height: inputHeight } = focusedInput.layout;
  return { x, y, width, height: inputHeight };
}
