import { createFakeClock } from "./clock.testing";
import { dismissKeyboard, isKeyboardTransitioning, scriptedKeyboard, subscribeKeyboard } from "./keyboard.node";

test("the scripted keyboard moves frame by frame, and a newer movement takes over where the old one stood", async () => {
  const clock = createFakeClock();
  scriptedKeyboard.useClock(clock);
  const steps: string[] = [];
  const note = (name: string, { height }: { height: number }) => steps.push(`${name} ${Math.round(height)}`);
  const stops = [
    scriptedKeyboard.follow({ onStep: note, onFocus: () => {} }),
    subscribeKeyboard({ onShown: (frame) => note("shown", frame), onHidden: (frame) => note("hidden", frame) }),
  ];

  void scriptedKeyboard.show(320, 64);
  await clock.advance(32);
  expect(isKeyboardTransitioning()).toBe(true);
  dismissKeyboard();
  await clock.advance(300);
  expect(isKeyboardTransitioning()).toBe(false);
  expect(steps.slice(0, 5)).toEqual(["onStart 320", "onMove 80", "onMove 160", "onStart 0", "onMove 150"]);
  expect(steps.slice(-3)).toEqual(["onMove 0", "onEnd 0", "hidden 0"]);
  stops.forEach((stop) => stop());
});
