import { act, renderHook } from "@testing-library/react-native";
import { useSquareComposer } from "./useSquareComposer";

test("a square that is never drawn is given up after 15 seconds", async () => {
  jest.useFakeTimers();
  const { result } = await renderHook(() => useSquareComposer());
  const placement = { x: 0, y: 0.2, width: 1, height: 0.6 };
  let outcome: Promise<void> | undefined;
  await act(async () => {
    const composing = result.current.compose({ uri: "file:///nowhere", placement, color: "#FFFFFF" });
    outcome = expect(composing).rejects.toThrow("avatar composition timed out");
  });
  expect(result.current.element).not.toBeNull();
  await act(() => jest.advanceTimersByTimeAsync(15_000));
  await outcome;
  expect(result.current.element).toBeNull();
  jest.useRealTimers();
});
