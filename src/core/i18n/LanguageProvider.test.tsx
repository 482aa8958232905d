import { act, render, screen, waitFor } from "@testing-library/react-native";
import { Text } from "react-native";
import { appState } from "@/platform/appState.node";
import { device } from "@/platform/device.node";
import { platformFaults } from "@/platform/faults";
import { secureStorage } from "@/platform/secureStorage";
import { LanguageProvider, useLanguageSetting } from "./LanguageProvider";
import { useTranslation } from ".";

const speak = (languageCode: string) =>
  device.setLocales([{ languageCode, languageTag: languageCode, regionCode: null }]);

let setting: ReturnType<typeof useLanguageSetting>;

function Sample() {
  setting = useLanguageSetting();
  const { t } = useTranslation();
  return <Text>{t("common.cancel")}</Text>;
}

async function start() {
  await render(
    <LanguageProvider>
      <Sample />
    </LanguageProvider>,
  );
  await waitFor(() => expect(setting.ready).toBe(true));
}

test("a chosen language holds for the next start, whatever the phone speaks", async () => {
  speak("zh");
  await start();
  expect(setting.mode).toBe("system");
  expect(screen.getByText("取消")).toBeTruthy();
  await act(() => setting.setMode("en"));
  expect(screen.getByText("Cancel")).toBeTruthy();
  await screen.unmount();

  await start();
  expect(setting.mode).toBe("en");
  await act(() => speak("zh"));
  expect(screen.getByText("Cancel")).toBeTruthy();
});

test("without a choice the app follows the phone, also where the choice can't be read", async () => {
  const silent = jest.spyOn(console, "warn").mockImplementation(() => undefined);
  await secureStorage.set("ostrel_app_language_mode", "fr");
  platformFaults.next("secureStorage.get", new Error("locked"));
  speak("ja");
  await start();
  expect([setting.mode, silent.mock.calls[0]?.[0]]).toEqual(["system", "[OstrelStartup] language-restore-failed"]);
  await act(() => speak("zh"));
  expect(screen.getByText("取消")).toBeTruthy();

  jest.spyOn(device, "locales").mockReturnValue([{ languageCode: "en", languageTag: "en", regionCode: null }]);
  await act(() => appState.set(false));
  await act(() => appState.set(true));
  expect(screen.getByText("Cancel")).toBeTruthy();
  jest.restoreAllMocks();
});
