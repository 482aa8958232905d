import "react-native-gesture-handler/jestSetup";
import { render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { ThemeProvider } from "@/slots/theme";
import { MessageViewport, type MessageViewportProps } from "./MessageViewport";

type Line = { id: string };
const lines = (...ids: string[]): Line[] => ids.map((id) => ({ id }));

const viewport = (props: Partial<MessageViewportProps<Line>>) => (
  <ThemeProvider followSystem>
    <MessageViewport
      scopeKey="chat"
      data={lines("one", "two")}
      itemKey={({ id }) => id}
      renderItem={({ item }) => <Text>{item.id}</Text>}
      {...props}
    />
  </ThemeProvider>
);

test("shows loading bars until it has once been ready, then the rows for good", async () => {
  const view = await render(viewport({ initialReady: false }));
  expect(await screen.findByRole("progressbar")).toBeOnTheScreen();
  await view.rerender(viewport({ initialReady: true }));
  expect(screen.getByText("two")).toBeOnTheScreen();
  await view.rerender(viewport({ initialReady: false }));
  expect(screen.getByText("two")).toBeOnTheScreen();
});

test("the loading bars stay from the first moment until the list has found its place", async () => {
  const view = await render(viewport({ initialReady: false }));
  const bars = await screen.findByRole("progressbar");
  await view.rerender(viewport({ initialReady: true, waitForInitialPosition: true }));
  expect(screen.getByRole("progressbar")).toBe(bars);
});
