import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { AccessibilityInfo, Text, View } from "react-native";
import { appState } from "@/platform/appState.node";
import { ThemeProvider } from "@/slots/theme";
import type { NativeMessageSelectionProps } from "./NativeMessageSelection";
import {
  MessageSelectionOutline,
  MessageSelectionScope,
  MessageViewportSelection,
  onMessageSelectionTouchStart,
  SelectableMessageText,
} from ".";

const native: { Selection?: typeof FakeSelection } = {};
jest.mock("./NativeMessageSelection", () => ({
  get NativeMessageSelection() {
    return native.Selection;
  },
}));

/** Shows the runs that it receives, and reports presses on the menu's entries. */
const FakeSelection = ({ runs, actions, onAction }: NativeMessageSelectionProps) => (
  <View testID="selection">
    <Text testID="selected">{runs.map(({ text, style }) => `${text}[${String(style.color)}]`).join("")}</Text>
    {actions.map(({ id, label }) => (
      <Text key={id} onPress={() => onAction({ nativeEvent: { id } } as Parameters<typeof onAction>[0])}>
        {label}
      </Text>
    ))}
  </View>
);

const touch = (nativeEvent: object) => ({ nativeEvent }) as Parameters<typeof onMessageSelectionTouchStart>[0];
const selected = () => screen.queryAllByTestId("selected").map((text) => text.props.children as string);

beforeEach(() => {
  native.Selection = FakeSelection;
});

test("one text of the app is selected at a time, until something else is touched", async () => {
  const report = jest.fn();
  await render(
    <ThemeProvider>
      <MessageViewportSelection value={report}>
        {["one", "two"].map((name) => (
          <MessageSelectionScope key={name}>
            <SelectableMessageText style={{ color: "red" }}>{name}</SelectableMessageText>
            <MessageSelectionOutline />
          </MessageSelectionScope>
        ))}
      </MessageViewportSelection>
    </ThemeProvider>,
  );
  await fireEvent(screen.getByText("one"), "longPress");
  expect(selected()).toEqual(["one[red]"]);
  await fireEvent(screen.getByText("two"), "longPress");
  expect(selected()).toEqual(["two[red]"]);
  expect(screen.getAllByTestId("message-selection-outline")).toHaveLength(1);
  expect(report).toHaveBeenLastCalledWith(expect.anything(), true);

  const inside = {};
  await fireEvent(screen.getByText("two", { includeHiddenElements: true }), "touchStart", touch(inside));
  await act(() => onMessageSelectionTouchStart(touch(inside)));
  expect(selected()).toHaveLength(1);
  await act(() => onMessageSelectionTouchStart(touch({})));
  expect(selected()).toEqual([]);
  expect(report).toHaveBeenLastCalledWith(expect.anything(), false);

  await fireEvent(screen.getByText("one"), "longPress");
  await act(() => appState.set(false));
  expect(selected()).toEqual([]);
  appState.set(true);
});

test("a selection keeps the text it began with, and ends before its own action runs", async () => {
  const open = jest.fn();
  const onPress = jest.fn(() => selected().length);
  const message = (end: string) => (
    <ThemeProvider>
      <SelectableMessageText selectionActions={[{ label: "Quote", onPress }]}>
        {"see "}
        <SelectableMessageText style={{ color: "blue" }} onPress={open}>
          this
        </SelectableMessageText>
        {end}
      </SelectableMessageText>
    </ThemeProvider>
  );
  await render(message(" an"));
  await fireEvent.press(screen.getByText("this"));
  expect(open).toHaveBeenCalledTimes(1);
  await fireEvent(screen.getByText("this"), "longPress");
  await screen.rerender(message(" and that"));
  expect(selected()).toEqual(["see [#2A2321]this[blue] an[#2A2321]"]);

  await fireEvent.press(screen.getByText("Quote"));
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(selected()).toEqual([]);
  expect(screen.getByText("see this and that")).toBeOnTheScreen();
});

test("without the selection view, the system selects until the message's menu opens, and a long press is no press", async () => {
  native.Selection = undefined;
  const onPress = jest.fn();
  const message = (selectable: boolean) => (
    <MessageSelectionScope selectable={selectable}>
      <SelectableMessageText onPress={onPress}>hello</SelectableMessageText>
    </MessageSelectionScope>
  );
  await render(message(true));
  expect(screen.getByText("hello").props.selectable).toBe(true);
  await fireEvent(screen.getByText("hello"), "longPress");
  expect(onPress).not.toHaveBeenCalled();
  await screen.rerender(message(false));
  expect(screen.getByText("hello").props.selectable).toBe(false);
});

test("a screen reader gets the message, with its actions, instead of a link or a text to select", async () => {
  native.Selection = undefined;
  await render(
    <MessageSelectionScope>
      <SelectableMessageText onPress={jest.fn()}>hello</SelectableMessageText>
    </MessageSelectionScope>,
  );
  const [, turnReader] = jest
    .mocked(AccessibilityInfo.addEventListener)
    .mock.calls.find(([event]) => event === "screenReaderChanged")!;
  for (const isOn of [true, false]) {
    await act(() => turnReader(isOn as never));
    expect(screen.getByText("hello").props).toMatchObject({ selectable: !isOn, accessibilityRole: "none" });
  }
});
