import { act, renderHook } from "@testing-library/react-native";
import type { LayoutChangeEvent } from "react-native";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { useRestingSize } from "./useRestingSize";

const layout = (width: number, height: number) =>
  ({ nativeEvent: { layout: { x: 0, y: 0, width, height } } }) as LayoutChangeEvent;

test.each([
  [true, [400, 800, 800, 600, 800]],
  [false, [400, 800, 500, 600, 800]],
])("with frozen %s a background under the keyboard has these heights", async (frozen, heights) => {
  const { result } = await renderHook(() => useRestingSize(frozen));
  const seen: number[] = [];
  const layOut = async (width: number, height: number) => {
    await act(async () => result.current.onLayout(layout(width, height)));
    seen.push(result.current.size.height);
  };
  await layOut(400, 400);
  await layOut(400, 800);
  await act(() => scriptedKeyboard.show(300, 0));
  await layOut(400, 500);
  // The phone was turned.
  await layOut(700, 600);
  await act(() => scriptedKeyboard.hide(0));
  await layOut(400, 800);
  expect(seen).toEqual(heights);
});
