import { act, renderHook } from "@testing-library/react-native";
import { useLoaded } from "./useLoaded";

test("what comes for an earlier key is dropped, whichever comes first", async () => {
  const answers = new Map<string, (value: string) => void>();
  const load = (key: string) => new Promise<string>((resolve) => answers.set(key, resolve));
  const { result, rerender } = await renderHook((key: string) => useLoaded(key, () => load(key)), {
    initialProps: "first",
  });
  await rerender("second");
  await act(async () => answers.get("second")?.("2"));
  await act(async () => answers.get("first")?.("1"));
  expect(result.current).toBe("2");
  await rerender("third");
  expect(result.current).toBeUndefined();
  await rerender("");
  expect([...answers.keys()]).toEqual(["first", "second", "third"]);
});
