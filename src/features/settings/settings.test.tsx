import { act, fireEvent, screen } from "@testing-library/react-native";
import { changeLanguage } from "@/core/i18n";
import { LanguageProvider } from "@/core/i18n/LanguageProvider";
import type { LocalUserProfile } from "@/data/projections/userProfile";
import { sessionStore } from "@/session/state";
import { useAppStore } from "@/session/store";
import { Nothing, openPage } from "@/ui/kit/openPage.testing";
import { SettingsPage } from "./SettingsPage";

const untouched = useAppStore.getState();
const open = (profile: Partial<LocalUserProfile>) => {
  useAppStore.setState({ me: { userId: "1", preferredName: "Ada", ...profile } as LocalUserProfile });
  return openPage("/settings", {
    "settings/index": () => (
      <LanguageProvider>
        <SettingsPage />
      </LanguageProvider>
    ),
    "settings/personalization": Nothing,
  });
};
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

beforeAll(() => changeLanguage("en"));
afterEach(() => sessionStore.setState(untouched, true));

test("editing earlier messages is confirmed before it is allowed, and forbidden at once", async () => {
  const updateHistoricalMessageEditing = jest.fn(async () => false);
  useAppStore.setState({ updateHistoricalMessageEditing });
  await open({});
  await press("Edit earlier messages");
  expect(updateHistoricalMessageEditing).not.toHaveBeenCalled();
  await press("Turn on");
  // The first try failed, so the dialog is still open.
  updateHistoricalMessageEditing.mockResolvedValue(true);
  await press("Turn on");
  expect(screen.queryByRole("button", { name: "Turn on" })).toBeNull();

  await act(async () => useAppStore.setState({ me: { allowHistoricalMessageEditing: true } as LocalUserProfile }));
  await press("Edit earlier messages");
  expect(updateHistoricalMessageEditing.mock.calls).toEqual([[true], [true], [false]]);
});

test("minor mode leaves the settings that a minor may change", async () => {
  const page = await open({ minorModeEnabled: true });
  expect(screen.getAllByRole("switch")).toHaveLength(1);
  expect(screen.getByRole("switch", { name: "Show recalled memories" })).toBeOnTheScreen();
  await press("Ada");
  expect(page.getPathname()).toBe("/settings");
});
