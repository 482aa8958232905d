/*
 * Checks on which side a released drawer ends up: by position after slow drags, where 0.3 opens
 * and 0.7 closes, and by direction after flings.
 */
import { opensOnRelease } from "./drawerRelease";

test.each([
  ["a short drag falls back", false, 0.2, 100, false],
  ["a quarter of the width is enough to open", false, 0.3, 0, true],
  ["and to close", true, 0.7, 0, false],
  ["less leaves it open", true, 0.8, -200, true],
  ["a fling opens from anywhere", false, 0.05, 700, true],
  ["a fling back closes, however far it was dragged", false, 0.9, -700, false],
])("%s", (_rule, wasOpen, shown, velocity, opens) => {
  expect(opensOnRelease(wasOpen, shown, velocity)).toBe(opens);
});
