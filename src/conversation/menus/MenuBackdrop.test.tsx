import { act, render } from "@testing-library/react-native";
import { BackHandler } from "react-native";
import { MenuBackdrop } from "./MenuBackdrop";

test("the system's back button closes an open menu in place of leaving the page", async () => {
  const listen = jest.spyOn(BackHandler, "addEventListener");
  const remove = jest.fn();
  listen.mockReturnValue({ remove });
  const [before, now] = [jest.fn(), jest.fn()];
  const menu = await render(<MenuBackdrop label="Close" onPress={before} />);
  await menu.rerender(<MenuBackdrop label="Close" onPress={now} />);

  const press = listen.mock.calls[0]![1];
  await act(async () => expect(press({} as never)).toBe(true));
  expect([before, now].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
  await menu.unmount();
  expect(remove).toHaveBeenCalledTimes(1);
});
