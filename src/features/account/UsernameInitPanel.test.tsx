import { act, fireEvent, screen } from "@testing-library/react-native";
import { feedback } from "@/core/feedback/feedback";
import { changeLanguage } from "@/core/i18n";
import {
  loadOnboardingAvatarRecoveryDraft,
  saveOnboardingAvatarRecoveryDraft,
  type OnboardingAvatarRecoveryDraft,
} from "@/data/pickerRecovery";
import { openPage } from "@/ui/kit/openPage.testing";
import { UsernameInitPanel } from "./UsernameInitPanel";

const press = (name: string | RegExp) => fireEvent.press(screen.getByRole("button", { name }));
const draft = (change: Partial<OnboardingAvatarRecoveryDraft>) =>
  saveOnboardingAvatarRecoveryDraft({
    userId: "1",
    flow: "new",
    preferredName: "Zhou",
    timeZone: "Asia/Macau",
    ...change,
  } as OnboardingAvatarRecoveryDraft);

const onSubmit = jest.fn(async (_: object) => true);
const open = () =>
  openPage("/", {
    index: () => <UsernameInitPanel userId="1" loading={false} legacyNoDataNotice={false} onSubmit={onSubmit} />,
  });

beforeAll(() => changeLanguage("en"));

test("a new user reads the letter, then gives a name", async () => {
  await draft({ flow: "legacy" });
  await open();
  expect(await loadOnboardingAvatarRecoveryDraft()).toBeNull();
  await act(() => jest.advanceTimersByTimeAsync(3100));
  await press("Begin");
  await press("Continue");
  await fireEvent.changeText(screen.getByLabelText("Name"), "  ");
  await press("All set, let's go");
  expect(feedback.getSnapshot().entry?.options.text).toBe("Tell us what to call you");
  expect(onSubmit).not.toHaveBeenCalled();

  await fireEvent.changeText(screen.getByLabelText("Name"), " Zhou ");
  expect(screen.getByText("Hi Zhou, how was your day?")).toBeOnTheScreen();
  await press("All set, let's go");
  expect(onSubmit).toHaveBeenCalledWith({ preferredName: " Zhou ", timeZone: "Asia/Singapore" });
});

test("an interrupted profile goes on where it was, with its time zone among the choices", async () => {
  await draft({});
  await open();
  await press(/Asia\/Macau/);
  expect(screen.getAllByRole("radio").at(-1)).toBeChecked();
  await press("All set, let's go");
  expect(onSubmit).toHaveBeenLastCalledWith({ preferredName: "Zhou", timeZone: "Asia/Macau" });
  expect(await loadOnboardingAvatarRecoveryDraft()).toBeNull();
});
