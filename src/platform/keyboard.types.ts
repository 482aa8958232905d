/** One moment while the software keyboard opens or closes. `onStart` gets the state at the end of the movement. */
export interface KeyboardMove {
  height: number;
  /** 0 closed to 1 open. */
  progress: number;
  duration: number;
  /** The native id of the focused text input. */
  target: number;
}

/** Worklets: they run on the UI thread, in step with the keyboard. */
export interface KeyboardHandlers {
  onStart?: (move: KeyboardMove) => void;
  onMove?: (move: KeyboardMove) => void;
  onEnd?: (move: KeyboardMove) => void;
}

/** Where a view lies in the window. */
export type WindowFrame = { x: number; y: number; width: number; height: number };

/** Where the focused text input lies in the window. */
export interface FocusedInput {
  target: number;
  layout: { absoluteX: number; absoluteY: number; width: number; height: number };
}

/** The keyboard's final position after it has opened or closed. */
type KeyboardFrame = { height: number; screenY: number; duration: number };

export type KeyboardListener = { onShown?: (frame: KeyboardFrame) => void; onHidden?: (frame: KeyboardFrame) => void };
