import { render } from "@testing-library/react-native";
import { Text } from "react-native";
import { OneWindow } from "./OneWindow";

const window = (name: string) => (
  <OneWindow>
    <Text>{name}</Text>
  </OneWindow>
);

test("a new window waits until the old one has ended", async () => {
  const old = await render(window("old"));
  const next = await render(window("next"));
  expect([old.queryByText("old"), next.queryByText("next")]).toEqual([expect.anything(), null]);
  await old.unmount();
  expect(await next.findByText("next")).toBeOnTheScreen();
});
