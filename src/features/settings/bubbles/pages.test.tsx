import { act, fireEvent, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { BubblePreferencesProvider, ChatFontSizeProvider } from "@/conversation/messages";
import { changeLanguage } from "@/core/i18n";
import { platformFaults } from "@/platform/faults";
import { keyValue } from "@/platform/keyValue";
import { secureStorage } from "@/platform/secureStorage";
import { sessionStore } from "@/session/state";
import { useAppStore } from "@/session/store";
import { Nothing, openPage } from "@/ui/kit/openPage.testing";
import { BubbleBackgroundPage } from "./BubbleBackgroundPage";
import { ChatFontSizePage } from "./ChatFontSizePage";

const untouched = useAppStore.getState();
const settled = () => act(() => jest.advanceTimersByTimeAsync(50));
const open = (address: string) =>
  openPage(address, {
    index: Nothing,
    "settings/index": Nothing,
    "settings/size": () => (
      <ChatFontSizeProvider>
        <ChatFontSizePage />
      </ChatFontSizeProvider>
    ),
    "settings/bubbles": () => (
      <BubblePreferencesProvider>
        <BubbleBackgroundPage />
      </BubblePreferencesProvider>
    ),
  });
const adjust = (label: string, actionName: string) =>
  act(() => screen.getByLabelText(label).props.onAccessibilityAction({ nativeEvent: { actionName } }));

beforeAll(() => changeLanguage("en"));
afterEach(() => {
  platformFaults.reset();
  sessionStore.setState(untouched, true);
});

test("the text size is stored by Done alone, which stays to be tried again when that fails", async () => {
  const stored = () => secureStorage.get("ostrel_app_chat_font_size");
  const page = await open("/settings/size");
  await adjust("Chat text size", "increment");
  expect(screen.getByRole("adjustable")).toHaveAccessibilityValue({ text: "Large" });
  expect(await stored()).toBeNull();
  platformFaults.next("secureStorage.set", new Error("full"));
  await fireEvent.press(screen.getByRole("button", { name: "Done" }));
  expect(page.getPathname()).toBe("/settings/size");
  await fireEvent.press(screen.getByRole("button", { name: "Done" }));
  expect([await stored(), page.getPathname()]).toEqual(["large", "/settings"]);
});

test("leaving while the text size is being stored leads back one page only", async () => {
  const page = await open("/");
  await act(async () => router.navigate("/settings"));
  await act(async () => router.navigate("/settings/size"));
  platformFaults.delay("secureStorage.set", 5);
  await fireEvent.press(screen.getByRole("button", { name: "Done" }));
  await fireEvent.press(screen.getByRole("button", { name: "Back" }));
  await settled();
  expect(page.getPathname()).toBe("/settings");
});

test("bubbles keep the last of several quick changes, and the skin goes to the account", async () => {
  const updateChatBubbleSkin = jest.fn(async () => true);
  useAppStore.setState({ updateChatBubbleSkin });
  await open("/settings/bubbles");
  await settled();
  await fireEvent.press(screen.getByRole("radio", { name: "Mist" }));
  expect(updateChatBubbleSkin).toHaveBeenCalledWith("check_in_pass_mist");
  await fireEvent.press(screen.getAllByRole("radio", { name: "Custom" })[0]!);
  await adjust("Transparency", "increment");
  await fireEvent.press(screen.getByRole("radio", { name: "On" }));
  platformFaults.delay("keyValue.set", 5);
  for (let step = 0; step < 4; step += 1) await adjust("Blur strength", "increment");
  await settled();
  expect(JSON.parse((await keyValue.get("ostrel_bubble_background_v1"))!)).toMatchObject({
    transparency: 0.45,
    blur: true,
    blurIntensity: 65,
  });
});
