/*
 * Replays touches and focus changes on a scroll area inside a touch guard, then checks whether the
 * page follows the focus. Steps run in order on one render. Key use sits in a module-wide store,
 * so it outlasts a case.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { AccessibilityInfo, Text } from "react-native";
import { ScrollArea } from "../kit/ScrollArea";
import { TouchGuard } from "./TouchGuard";

type Step = "a finger" | "RN:View" | "RN:Paragraph" | "RN:TextInput";

test.each<[string, boolean, Step[]]>([
  ["a tap on a text", false, ["a finger", "RN:Paragraph"]],
  ["a field that is written in", true, ["a finger", "RN:TextInput"]],
  ["a text after a field", false, ["a finger", "RN:TextInput", "a finger", "RN:Paragraph"]],
  ["keys that go from a button to a text", true, ["a finger", "RN:View", "RN:Paragraph"]],
  ["a finger after keys", false, ["RN:View", "a finger"]],
])("%s: a page that scrolls follows the focus: %s", async (_, follows, steps) => {
  // A running screen reader would turn the following on in every case.
  jest.mocked(AccessibilityInfo.isScreenReaderEnabled).mockResolvedValue(false);
  await render(
    <TouchGuard>
      <ScrollArea testID="page">
        <Text>Dear reader</Text>
      </ScrollArea>
    </TouchGuard>,
  );
  const guard = screen.root!;
  for (const step of steps) {
    if (step === "a finger") {
      await act(() => guard.props.onStartShouldSetResponderCapture({ nativeEvent: { pageX: 0, pageY: 0 } }));
    } else {
      // fireEvent calls just one handler, so the bubbling from page to guard is done by hand.
      for (const around of [screen.getByTestId("page"), guard]) {
        await fireEvent(around, "focus", { target: { tagName: step } });
      }
    }
  }
  expect(screen.getByTestId("page").props.scrollsChildToFocus).toBe(follows);
});
