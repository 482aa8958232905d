import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Text, View } from "react-native";
import { systemClock } from "@/platform/clock";
import { createFakeClock } from "@/platform/clock.testing";
import { useTaps } from "./useTaps";

/** When a finger comes and goes, in milliseconds, and how far it moves. */
type Touch = [down: number, up: number, moved?: number];

const first: Touch = [0, 90];
const second: Touch = [250, 330];

let told: string[];
function Picture() {
  const taps = useTaps({
    onTap: () => told.push("tap"),
    onDoubleTap: () => told.push("double tap"),
    onHold: () => told.push("hold"),
    onTapped: (isTapped) => told.push(isTapped ? "(" : ")"),
  });
  return (
    <View {...taps}>
      <Text>Heron</Text>
    </View>
  );
}

test.each<[string, string[], Touch[]]>([
  ["a tap counts once no second one can follow", ["(", ")", "tap"], [first]],
  ["a double tap is no tap", ["(", ")", "double tap"], [first, second]],
  ["a late second tap is another first", ["(", ")", "tap", "(", ")", "tap"], [first, [450, 530]]],
  ["a third tap is another first", ["(", ")", "double tap", "(", ")", "tap"], [first, second, [500, 590]]],
  ["a finger that rests is no tap", ["hold"], [[0, 700]]],
  ["neither is a slow one", [], [[0, 400]]],
  ["a stroke is no second tap", ["(", ")"], [first, [250, 330, 30]]],
])("%s", async (_, expected, touches) => {
  told = [];
  const clock = createFakeClock();
  Object.assign(systemClock, clock);
  await render(<Picture />);
  const picture = screen.getByText("Heron");
  const passUntil = (time: number) => act(() => clock.advance(time - clock.now()));
  for (const [down, up, moved = 0] of touches) {
    await passUntil(down);
    await fireEvent(picture, "touchStart", { nativeEvent: { timestamp: down, pageX: 50, pageY: 50, touches: [{}] } });
    await passUntil(up);
    await fireEvent(picture, "touchEnd", { nativeEvent: { timestamp: up, pageX: 50, pageY: 50 + moved } });
  }
  await act(() => clock.advance(1000));
  expect(told).toEqual(expected);
});

test("a finger that only stops a moving list does nothing, however long it rests", async () => {
  told = [];
  const clock = createFakeClock();
  Object.assign(systemClock, clock);
  await render(<Picture />);
  const picture = screen.getByText("Heron");
  await fireEvent(picture, "touchStart", { nativeEvent: { timestamp: 0, pageX: 50, pageY: 50, touches: [{}] } });
  await fireEvent(picture, "touchCancel");
  await act(() => clock.advance(1000));
  expect(told).toEqual([]);
});
