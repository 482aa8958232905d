/*
 * Tests three chat preferences through their real providers: text size, recall count and bubble
 * transparency. In each test a `Probe` component hands the hook's latest value to a variable
 * outside, so the test can call its setters and read the result after the render. Storage faults
 * and a delayed read show what remains when saving or loading goes wrong.
 */
import { act, render, screen } from "@testing-library/react-native";
import { StyleSheet, Text } from "react-native";
import { feedback } from "@/core/feedback/feedback";
import { platformFaults } from "@/platform/faults";
import { keyValue } from "@/platform/keyValue";
import { secureStorage } from "@/platform/secureStorage";
import { ThemeProvider } from "@/slots/theme";
import { ChatSurfaceProvider } from "@/ui/surface";
import { defaultBubblePreferences } from "./bubble/bubblePreferences";
import { BubblePreferencesProvider, useBubblePreferences } from "./bubble/BubblePreferencesProvider";
import { BubbleSurface } from "./bubble/BubbleSurface";
import { ChatFontSizeProvider, useChatFontSize } from "./fontSize/ChatFontSizeProvider";
import { PhoneMessageText } from "./fontSize/PhoneMessageText";
import { RecallDisplayProvider, useRecallDisplay } from "./marks/RecallDisplayProvider";

// A fault is set up for a coming call, so one left over could otherwise hit the next test.
afterEach(() => platformFaults.reset());

test("the chat's text size is restored, applied at once and falls back where storage fails", async () => {
  await secureStorage.set("ostrel_app_chat_font_size", "extraLarge");
  let size!: ReturnType<typeof useChatFontSize>;
  const Probe = () => {
    size = useChatFontSize();
    return <PhoneMessageText text="hello" />;
  };
  // A different key makes React mount the whole tree anew, so the provider restores the size as
  // after a restart.
  const app = (key: string) => (
    <ThemeProvider key={key}>
      <ChatFontSizeProvider>
        <Probe />
      </ChatFontSizeProvider>
    </ThemeProvider>
  );
  await render(app("first start"));
  expect(size).toMatchObject({ level: "extraLarge", ready: true });
  expect(StyleSheet.flatten(screen.getByText("hello").props.style)).toMatchObject({
    fontSize: 17.78,
    lineHeight: 26.67,
  });

  // The failed write reaches the caller as a rejection, yet the new size stays in effect.
  platformFaults.next("secureStorage.set", new Error("full"));
  await act(() => expect(size.setLevel("small")).rejects.toThrow("full"));
  expect(size.level).toBe("small");

  const warn = jest.spyOn(console, "warn").mockImplementation();
  platformFaults.next("secureStorage.get", new Error("locked"));
  await screen.rerender(app("next start"));
  expect(size).toMatchObject({ level: "standard", ready: true });
  expect(warn).toHaveBeenCalledWith("[OstrelStartup] font-size-restore-failed", expect.any(Error));
});

test("a second tap while the recall choice is stored does nothing, and a failure leaves it", async () => {
  let setting!: ReturnType<typeof useRecallDisplay>;
  const Probe = () => {
    setting = useRecallDisplay();
    return null;
  };
  await render(
    <RecallDisplayProvider>
      <Probe />
    </RecallDisplayProvider>,
  );
  // Both calls start before the first save has finished. The second is dropped, so the choice ends
  // as off.
  await act(() => Promise.all([setting.setEnabled(false), setting.setEnabled(true)]));
  expect([setting.enabled, await keyValue.get("ostrel_chat_show_recall_count")]).toEqual([false, "false"]);

  platformFaults.next("keyValue.set", new Error("full"));
  // Unlike the text size, this setter resolves on failure, keeps the old value and reports the
  // error as feedback.
  await act(() => setting.setEnabled(true));
  expect(setting).toMatchObject({ enabled: false, saving: false });
  expect(feedback.getSnapshot().entry?.options.kind).toBe("error");
});

test("bubbles let through as much as the user chose, and a save outruns the first read", async () => {
  let setting!: ReturnType<typeof useBubblePreferences>;
  const Probe = () => {
    setting = useBubblePreferences();
    return (
      <BubbleSurface style={{ backgroundColor: "#112233" }}>
        <Text>hello</Text>
      </BubbleSurface>
    );
  };
  let read!: (stored: null) => void;
  // Holds the first read open until the test answers it, so that the save comes first.
  jest.spyOn(keyValue, "get").mockImplementationOnce(() => new Promise((resolve) => (read = resolve)));
  await render(
    <ThemeProvider>
      <BubblePreferencesProvider>
        <ChatSurfaceProvider enabled>
          <Probe />
        </ChatSurfaceProvider>
      </BubblePreferencesProvider>
    </ThemeProvider>,
  );
  const fill = () => screen.getByText("hello").parent;
  expect(fill()).toHaveStyle({ backgroundColor: "#112233" });
  await act(() => setting.save({ ...defaultBubblePreferences, transparency: 0.9 }));
  // The late answer finds nothing stored and must not put the defaults over the saved choice.
  await act(async () => read(null));
  expect(setting).toMatchObject({ ready: true, preferences: { transparency: 0.9 } });
  // A transparency of 0.9 leaves 0.1 of 255, about 25, which is 19 in hex.
  expect(fill()).toHaveStyle({ backgroundColor: "#11223319" });
});
