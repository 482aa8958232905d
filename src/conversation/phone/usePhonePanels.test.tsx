import { act, renderHook } from "@testing-library/react-native";
import { BackHandler } from "react-native";
import { usePhonePanels } from "./usePhonePanels";

test("the system's back button closes an open panel before it leaves the conversation", async () => {
  const listen = jest.spyOn(BackHandler, "addEventListener");
  const { result } = await renderHook(() => usePhonePanels(true));
  expect(listen).not.toHaveBeenCalled();
  await act(async () => result.current.toggleStickers());
  expect(result.current.panel).toBe("stickers");
  const press = listen.mock.calls[0]![1];
  await act(async () => expect(press({} as never)).toBe(true));
  expect(result.current.panel).toBe("none");
});
