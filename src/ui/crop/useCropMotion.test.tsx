import { renderHook } from "@testing-library/react-native";
import { cropSetup } from "./cropGeometry";
import { useCropMotion } from "./useCropMotion";

type PinchEvent = { numberOfPointers: number; focalX: number; focalY: number; scale: number };
type Pinch = Record<"onActivate" | "onUpdate", (event: PinchEvent) => void>;

let mockPinch: Pinch;
jest.mock("react-native-gesture-handler", () => ({
  usePinchGesture: (pinch: Pinch) => (mockPinch = pinch),
  usePanGesture: () => undefined,
  useTapGesture: () => undefined,
  useSimultaneousGestures: () => undefined,
}));

test("an image stays where it is when one of two fingers leaves before the other", async () => {
  const stage = { width: 400, height: 340 };
  const { result } = await renderHook(() =>
    useCropMotion(cropSetup("square", { width: 1200, height: 800 }, stage), false),
  );
  const event = (numberOfPointers: number, focalX: number, scale: number) => {
    return { numberOfPointers, focalX, focalY: 170, scale };
  };
  const seen = () => {
    const { scale, translateX } = result.current.read().view;
    return [scale, translateX];
  };
  mockPinch.onActivate(event(2, 200, 1));
  mockPinch.onUpdate(event(2, 240, 2));
  expect(seen()).toEqual([2, 40]);
  mockPinch.onUpdate(event(1, 340, 2));
  expect(seen()).toEqual([2, 40]);
  // The finger that stays on the screen still moves the image.
  mockPinch.onUpdate(event(1, 350, 2));
  expect(seen()).toEqual([2, 50]);
  mockPinch.onUpdate(event(2, 200, 2));
  mockPinch.onUpdate(event(2, 200, 4));
  expect(seen()).toEqual([4, 100]);
});
