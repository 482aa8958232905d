/*
 * Drives the pure state steps of the root keyboard by hand, without a renderer, and compares the
 * heights and check results that come out. Most cases start from a root of height 800 and a
 * keyboard of 300: each step returns a new state, so the shared starting states can be reused in
 * any order. The geometry functions are also tried directly at their limits.
 */
import { resolveKeyboardClosedFrame, resolveKeyboardOcclusion, resolveKeyboardRootShift } from "./keyboardGeometry";
import {
  checkFrame,
  closedRootKeyboard,
  correctedHeight,
  examine,
  isCurrentCheck,
  keyboardEnded,
  keyboardStarted,
  laidOut,
  synchronised,
  takenOver,
  wantsCheck,
  type RootKeyboard,
} from "./rootKeyboard";

const layout = (height: number, y = 0) => ({ x: 0, y, width: 390, height });
const atRest = laidOut(closedRootKeyboard, layout(800), 800);
/**
 * Settled and open while the layout is still 800 instead of 500, so a check is waiting.
 */
const opened = keyboardEnded(keyboardStarted(atRest, 300), 300, 300);

/** Runs the check, frame by frame, until it needs no more frames. */
function runCheck(root: RootKeyboard, hasInput = true) {
  const steps = [];
  // This ends because an attempt that is deferred raises the count, and the fourth one can no
  // longer be deferred: it moves the check on to "measuring" or "over".
  while (wantsCheck(root)) {
    const frame = checkFrame(root, 1, hasInput);
    root = frame.root;
    steps.push(frame.step);
  }
  return { root, steps };
}

test("the root ends at the keyboard's upper edge in every frame, up and down", () => {
  const opening = keyboardStarted(atRest, 300);
  expect([0, 0.5, 1].map((progress) => correctedHeight(opening, progress))).toEqual([800, 650, 500]);
  const taller = keyboardStarted(opened, 340);
  expect(correctedHeight(taller, 1)).toBe(460);
  // A start with height 0 keeps the 300 that was open, so the root can grow back with the
  // progress: 800 - 300 * 0.5 = 650.
  const closing = keyboardStarted(opened, 0);
  expect([closing.closed, correctedHeight(closing, 0.5)]).toEqual([false, 650]);
  expect(keyboardEnded(closing, 0, 0).closed).toBe(true);
  expect(correctedHeight(keyboardStarted(atRest, 900), 1)).toBe(800);
});

test("a lagging layout is given time, then shortened until the focused input lies free", () => {
  const { root, steps } = runCheck(opened);
  // Every second frame makes an attempt, so these four results take eight frames.
  expect(steps.filter((step) => step !== "counting")).toEqual(["deferred", "deferred", "deferred", "measure"]);
  expect(isCurrentCheck(root, root.cycle, root.layoutRevision)).toBe(true);
  // The keyboard's edge is at 800 - 300 = 500 and the input ends at 600, which with the margin of
  // 8 overlaps by 108. The correction is the whole lag of the layout, 800 - 500 = 300, not the
  // overlap.
  const found = examine(root, 7, layout(800), { y: 560, height: 40 });
  expect(found).toMatchObject({ overlap: 108, expectedHeight: 500, inputInsideRoot: true, correction: 300 });
  expect(correctedHeight({ ...root, correction: 300 }, 1)).toBe(500);
  expect(examine(root, 7, layout(800), { y: 440, height: 40 }).correction).toBe(0);

  const caughtUp = laidOut({ ...root, correction: 300 }, layout(500), 800);
  expect([caughtUp.correction, caughtUp.frame.height]).toEqual([0, 800]);
  // The new layout raised the revision, so a measurement requested before it no longer counts.
  expect(isCurrentCheck(caughtUp, root.cycle, root.layoutRevision)).toBe(false);
  expect(runCheck(laidOut(opened, layout(500), 800)).steps.at(-1)).toBe("avoids");
  expect(runCheck(opened, false).steps.at(-1)).toBe("no input");
});

test("a layout that gets the keyboard back, or is born above it, makes room at once", () => {
  // The conversation opened the keyboard, so that the root still believes it closed; half-way up, 150 of 300 show.
  const late = takenOver(atRest, 150, 0.5);
  expect([late.openedHeight, correctedHeight(late, 0.5), wantsCheck(late)]).toEqual([300, 650, false]);
  expect(wantsCheck(takenOver(atRest, 300, 1))).toBe(true);
  // It closed the keyboard that the root still believes open.
  expect(takenOver(opened, 0, 0)).toMatchObject({ closed: true, openedHeight: 0, check: "none" });
  expect(synchronised(closedRootKeyboard, 300, 1)).toMatchObject({ closed: false, openedHeight: 300, settled: false });
});

test.each([
  ["an open keyboard", layout(800), layout(800), 800, false, null],
  ["a root without height", layout(0), layout(0), 800, true, null],
  ["a root taller than the window", layout(0), layout(900), 800, true, 800],
  ["the trace of a keyboard", layout(800), layout(700), 800, true, null],
  ["a lower window", layout(800), layout(700), 700, true, 700],
])("the closed frame after %s", (_case, current, next, windowHeight, closed, height) => {
  expect(resolveKeyboardClosedFrame(current, next, windowHeight, closed)?.height ?? null).toBe(height);
});

test("an input counts as covered from the margin on, and only where it can be told", () => {
  const input = (absoluteY: number, height = 40, target = 1) => ({ target, layout: { absoluteY, height } });
  expect(resolveKeyboardOcclusion(input(560), 500)).toBe(108);
  // 452 + 40 + 8 is exactly 500: touching the margin isn't yet an overlap.
  expect(resolveKeyboardOcclusion(input(452), 500)).toBe(0);
  for (const unusable of [null, input(560, -1), input(560, 40, -1), input(NaN)]) {
    expect(resolveKeyboardOcclusion(unusable, 500)).toBeNull();
  }
  // One point too high is within the tolerance, so nothing is taken off.
  expect(resolveKeyboardRootShift(501, 501, 500, 10, true, 1)).toBe(0);
  expect(resolveKeyboardRootShift(800, 801, 500, 10, true, 1)).toBe(300);
  expect(resolveKeyboardRootShift(800, 800, 500, 10, false, 1)).toBe(0);
});
