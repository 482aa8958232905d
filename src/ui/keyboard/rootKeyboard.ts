import {
  resolveKeyboardClosedFrame,
  resolveKeyboardOcclusion,
  resolveKeyboardRootShift,
  type Frame,
} from "./keyboardGeometry";

// What the root layout knows of the keyboard. Every step runs on the UI thread and gives the next state.

const KEYBOARD_OCCLUSION_CHECK_DELAY_FRAMES = 2;
const KEYBOARD_OCCLUSION_MAX_CHECKS = 5;
const KEYBOARD_LAYOUT_TOLERANCE = 1;

export type RootKeyboard = {
  /** The root's frame without a keyboard. Its height is 0 until the root has been laid out without one. */
  frame: Frame;
  /** The root as last laid out: it can lag behind the height that it was given. */
  layout: Frame;
  layoutRevision: number;
  /** The keyboard height that the root makes room for. */
  openedHeight: number;
  closed: boolean;
  /** The keyboard has come to rest open. */
  settled: boolean;
  /** Taken off the root when its layout lags and hides the focused input. */
  correction: number;
  /** Tells late measurements of an earlier movement from those of this one. */
  cycle: number;
  /** Whether the focused input still lies free is checked once for every movement of the keyboard. */
  check: "none" | "waiting" | "measuring" | "over";
  checkFrames: number;
  checkAttempts: number;
};

const noFrame: Frame = { x: 0, y: 0, width: 0, height: 0 };

export const closedRootKeyboard: RootKeyboard = {
  frame: noFrame,
  layout: noFrame,
  layoutRevision: 0,
  openedHeight: 0,
  closed: true,
  settled: false,
  correction: 0,
  cycle: 0,
  check: "none",
  checkFrames: 0,
  checkAttempts: 0,
};

/** The height of the root while the keyboard is fully open. */
export function avoidingHeight({ frame, openedHeight }: RootKeyboard): number {
  "worklet";
  return frame.height - Math.max(0, openedHeight);
}

/** The height of the root at this moment of the keyboard's way. */
export function heightAbove(root: RootKeyboard, progress: number): number {
  "worklet";
  return root.frame.height - Math.max(0, root.openedHeight) * progress;
}

/** The same height with the correction, and at least 1. */
export function correctedHeight(root: RootKeyboard, progress: number): number {
  "worklet";
  const height = heightAbove(root, progress);
  const corrected = root.frame.height - root.correction;
  // A keyboard that leaves no room at all would make the page vanish.
  if (height <= 0) return Math.max(corrected, 1);
  return Math.max(root.correction > 0 ? Math.min(height, corrected) : height, 1);
}

export function keyboardStarted(root: RootKeyboard, height: number): RootKeyboard {
  "worklet";
  return {
    ...root,
    openedHeight: root.closed || height > 0 ? height : root.openedHeight,
    closed: root.closed && height <= 0,
    settled: false,
    correction: 0,
    cycle: root.cycle + 1,
    check: "none",
    checkFrames: 0,
    checkAttempts: 0,
  };
}

export function keyboardEnded(root: RootKeyboard, height: number, offset: number): RootKeyboard {
  "worklet";
  if (height === 0) {
    return {
      ...root,
      closed: true,
      settled: false,
      correction: 0,
      cycle: root.cycle + 1,
      check: "none",
      checkAttempts: 0,
    };
  }
  return {
    ...root,
    openedHeight: Math.max(height, offset) || root.openedHeight,
    closed: false,
    settled: true,
    check: root.check === "over" ? "over" : "waiting",
    checkFrames: 0,
    checkAttempts: 0,
  };
}

/** Called when the height of the window may have changed, or when the keyboard may be open already. */
export function synchronised(root: RootKeyboard, offset: number, progress: number): RootKeyboard {
  "worklet";
  const openedHeight = Math.max(root.openedHeight, offset);
  if (root.closed && progress <= 0) return { ...root, openedHeight };
  return {
    ...root,
    openedHeight,
    closed: false,
    check: root.check === "over" ? "over" : "waiting",
    checkFrames: 0,
  };
}

/**
 * Called when a conversation has handled the keyboard until now: what the root knew about the keyboard is out of date.
 */
export function takenOver(root: RootKeyboard, offset: number, progress: number): RootKeyboard {
  "worklet";
  const fresh = keyboardEnded(root, 0, 0);
  // Half-way, the offset tells only a part of the height that the keyboard has when open.
  const openedHeight = progress > 0 ? offset / progress : 0;
  return { ...synchronised({ ...fresh, openedHeight: 0 }, openedHeight, progress), settled: progress >= 1 };
}

export function laidOut(root: RootKeyboard, layout: Frame, windowHeight: number): RootKeyboard {
  "worklet";
  const avoids = !root.closed && layout.height <= root.frame.height - root.openedHeight + KEYBOARD_LAYOUT_TOLERANCE;
  return {
    ...root,
    layout,
    layoutRevision: root.layoutRevision + 1,
    correction: avoids ? 0 : root.correction,
    frame: resolveKeyboardClosedFrame(root.frame, layout, windowHeight, root.closed) ?? root.frame,
  };
}

export function wantsCheck(root: RootKeyboard): boolean {
  "worklet";
  return root.settled && !root.closed && root.check === "waiting";
}

type CheckStep = "counting" | "avoids" | "deferred" | "measure" | "no input";

/** One frame of the check. The layout gets some frames to catch up before the focused input is measured. */
export function checkFrame(
  root: RootKeyboard,
  progress: number,
  hasInput: boolean,
): { root: RootKeyboard; step: CheckStep } {
  "worklet";
  const checkFrames = root.checkFrames + 1;
  if (checkFrames < KEYBOARD_OCCLUSION_CHECK_DELAY_FRAMES) return { root: { ...root, checkFrames }, step: "counting" };
  const checkAttempts = root.checkAttempts + 1;
  const next = { ...root, checkFrames: 0, checkAttempts };
  const limit = avoidingHeight(root) + KEYBOARD_LAYOUT_TOLERANCE;
  if (root.layout.height > 0 && root.layout.height <= limit) {
    return { root: { ...next, check: "over" }, step: "avoids" };
  }
  if (
    root.correction === 0 &&
    progress > 0 &&
    root.layout.height > limit &&
    checkAttempts < KEYBOARD_OCCLUSION_MAX_CHECKS - 1
  ) {
    return { root: next, step: "deferred" };
  }
  if (hasInput) return { root: { ...next, check: "measuring" }, step: "measure" };
  return { root: { ...next, check: "over" }, step: "no input" };
}

export function isCurrentCheck(root: RootKeyboard, cycle: number, layoutRevision: number): boolean {
  "worklet";
  const sameMoment = cycle === root.cycle && layoutRevision === root.layoutRevision;
  return sameMoment && !root.closed && root.settled && root.check !== "over";
}

type Span = { y: number; height: number };

/** What the measured frames say; no `overlap` when they can't be used. */
export function examine(root: RootKeyboard, target: number, rootSpan: Span, input: Span) {
  "worklet";
  const keyboardTop = rootSpan.y + root.frame.height - root.openedHeight;
  const inputBottom = input.y + input.height;
  const expectedHeight = Math.max(root.frame.height - root.openedHeight, 1);
  const inputInsideRoot =
    input.y >= rootSpan.y - KEYBOARD_LAYOUT_TOLERANCE &&
    inputBottom <= rootSpan.y + rootSpan.height + KEYBOARD_LAYOUT_TOLERANCE;
  const layout = { absoluteY: input.y, height: input.height };
  const overlap = resolveKeyboardOcclusion({ target, layout }, keyboardTop);
  const correction = resolveKeyboardRootShift(
    root.layout.height,
    rootSpan.height,
    expectedHeight,
    overlap ?? 0,
    inputInsideRoot,
    KEYBOARD_LAYOUT_TOLERANCE,
  );
  return { keyboardTop, inputBottom, expectedHeight, inputInsideRoot, overlap, correction };
}
