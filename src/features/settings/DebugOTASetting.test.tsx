import { act, fireEvent, screen } from "@testing-library/react-native";
import { changeLanguage } from "@/core/i18n";
import { isDebugOTAEnabled } from "@/core/update/otaSelection";
import { updates } from "@/platform/updates";
import { useAppStore } from "@/session/store";
import { openPage } from "@/ui/kit/openPage.testing";
import { DebugOTASetting } from "./DebugOTASetting";

test.each([
  ["changes nothing when it comes after the sign-out", () => useAppStore.setState({ accessToken: null }), false],
  ["counts otherwise", () => undefined, true],
])("the server's word on the debug password %s", async (_, meanwhile, isOn) => {
  await changeLanguage("en");
  Object.assign(updates, { isEnabled: true });
  let answer = () => {};
  jest
    .spyOn(globalThis, "fetch")
    .mockImplementation(() => new Promise((resolve) => (answer = () => resolve(Response.json({ valid: true })))));
  useAppStore.setState({ accessToken: "token" });
  await openPage("/", { index: () => <DebugOTASetting active /> });
  await fireEvent(screen.getByRole("switch"), "valueChange", true);
  await fireEvent.changeText(screen.getByLabelText("Debug password"), "debug");
  await fireEvent.press(screen.getByRole("button", { name: "Confirm" }));
  await act(async () => meanwhile());
  await act(async () => answer());
  expect(isDebugOTAEnabled()).toBe(isOn);
});
