import { act, fireEvent, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { BackHandler } from "react-native";
import { changeLanguage } from "@/core/i18n";
import type { LocalUserProfile } from "@/data/projections/userProfile";
import { MinorModeOnboardingPrompt } from "@/features/account/MinorModeOnboardingPrompt";
import { sessionStore } from "@/session/state";
import { useAppStore } from "@/session/store";
import { Nothing, openPage } from "@/ui/kit/openPage.testing";
import { MinorModePasswordPage } from "./MinorModePasswordPage";

const untouched = useAppStore.getState();
const profile = (change: Partial<LocalUserProfile>) => ({ userId: "1", ...change }) as LocalUserProfile;
const type = (text: string) => fireEvent.changeText(screen.getByLabelText("Password"), text);
const typed = () => screen.getByLabelText("Password").props.value as string;
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const open = (address: string) =>
  openPage(address, {
    "minor-mode-entry": MinorModeOnboardingPrompt,
    "settings/index": Nothing,
    "settings/minor-mode/password": MinorModePasswordPage,
    "chat/index": Nothing,
  });

beforeAll(() => changeLanguage("en"));
beforeEach(() => jest.spyOn(console, "info").mockImplementation(() => undefined));
afterEach(() => sessionStore.setState(untouched, true));

test("the first password is typed twice alike; going back drops it and its error", async () => {
  const enableMinorMode = jest.fn(async () => true);
  useAppStore.setState({ me: profile({}), enableMinorMode });
  const page = await open("/minor-mode-entry");
  await press("I'm under 18");
  await type("a1 2b3");
  await fireEvent(screen.getByLabelText("Password"), "submitEditing");
  expect(screen.getByText("Enter 4 digits")).toBeOnTheScreen();
  await type("1 2 3 4 5");
  expect(typed()).toBe("1234");
  await press("Next");
  await type("1235");
  await press("Turn on minor mode");
  expect(screen.getByText("The passwords don't match")).toBeOnTheScreen();
  await press("Back");
  expect(page.getPathname()).toBe("/minor-mode-entry");

  await press("I'm under 18");
  await type("1234");
  await press("Next");
  await type("1234");
  await press("Turn on minor mode");
  expect(enableMinorMode.mock.calls).toEqual([["1234", expect.anything()]]);
  expect(page.getPathname()).toBe("/chat");
});

test("a known password is asked for once, and a refusal keeps the digits", async () => {
  const disableMinorMode = jest.fn(async () => false);
  useAppStore.setState({
    me: profile({ minorModeEnabled: true, minorModePasswordConfigured: true }),
    disableMinorMode,
  });
  const page = await open("/settings");
  await act(async () => router.navigate("/settings/minor-mode/password"));
  await type("1234");
  await press("Turn off minor mode");
  expect([page.getPathname(), typed()]).toEqual(["/settings/minor-mode/password", "1234"]);
  disableMinorMode.mockResolvedValue(true);
  await press("Turn off minor mode");
  expect(page.getPathname()).toBe("/settings");
  expect(router.canGoBack()).toBe(false);
});

test("a second press after a lost answer doesn't undo the first", async () => {
  const enableMinorMode = jest.fn(async () => {
    // The server has switched it on, and the sync brings that although the answer gets lost.
    useAppStore.setState({ me: profile({ minorModeEnabled: true, minorModePasswordConfigured: true }) });
    return false;
  });
  useAppStore.setState({ me: profile({ minorModePasswordConfigured: true }), enableMinorMode });
  await open("/settings/minor-mode/password");
  await type("1234");
  await press("Turn on minor mode");
  await press("Turn on minor mode");
  expect(enableMinorMode).toHaveBeenCalledTimes(2);
});

test("the question can't be left by the back button, and is answered once", async () => {
  const listen = jest.spyOn(BackHandler, "addEventListener");
  const dismissMinorModePrompt = jest.fn(async () => true);
  useAppStore.setState({ me: profile({ minorModePromptPending: true }), dismissMinorModePrompt });
  await open("/minor-mode-entry");
  expect(listen.mock.calls.some(([, onBack]) => onBack({} as never) === true)).toBe(true);
  await press("I'm an adult");
  await act(async () => useAppStore.setState({ minorModeSubmitting: true }));
  await press("Saving…");
  expect(dismissMinorModePrompt).toHaveBeenCalledTimes(1);
});
