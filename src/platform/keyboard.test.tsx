import { act, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { createFakeClock } from "./clock.testing";
import {
  dismissKeyboard,
  isKeyboardTransitioning,
  scriptedKeyboard,
  subscribeKeyboard,
  useKeyboardVisible,
} from "./keyboard.node";

test("the scripted keyboard moves frame by frame, and a newer movement takes over where the old one stood", async () => {
  const clock = createFakeClock();
  scriptedKeyboard.useClock(clock);
  const steps: string[] = [];
  const note = (name: string, { height }: { height: number }) => steps.push(`${name} ${Math.round(height)}`);
  const stop = [
    scriptedKeyboard.follow({ onStep: note, onFocus: () => {} }),
    subscribeKeyboard({ onShown: (frame) => note("shown", frame), onHidden: (frame) => note("hidden", frame) }),
  ];
  const Probe = () => <Text>{useKeyboardVisible() ? "up" : "down"}</Text>;
  await render(<Probe />);

  await act(() => void scriptedKeyboard.show(320, 64));
  await act(() => clock.advance(32));
  expect([screen.getByText("up").children, isKeyboardTransitioning()]).toEqual([["up"], true]);
  await act(() => dismissKeyboard());
  await act(() => clock.advance(250));
  await act(() => clock.advance(16));
  expect(steps.slice(0, 5)).toEqual(["onStart 320", "onMove 80", "onMove 160", "onStart 0", "onMove 150"]);
  expect(steps.slice(-3)).toEqual(["onMove 0", "onEnd 0", "hidden 0"]);
  expect([screen.getByText("down").children, isKeyboardTransitioning()]).toEqual([["down"], false]);
  stop.forEach((end) => end());
});
