import { act, fireEvent, screen } from "@testing-library/react-native";
import { changeLanguage } from "@/core/i18n";
import { applyClientSettings, resetClientSettings } from "@/core/settings/clientSettings";
import { openedAddresses } from "@/platform/openAddress.node";
import { Nothing, openPage } from "@/ui/kit/openPage.testing";
import { PrivacyStatementPage } from "./PrivacyStatementPage";

const retry = () => screen.queryByRole("button", { name: /Try again|重试/ });

test("the statement waits for the server's settings, and comes only in the user's language", async () => {
  await changeLanguage("en");
  await openPage("/", { index: PrivacyStatementPage });
  expect(screen.getByText("Loading…")).toBeOnTheScreen();
  await act(() => jest.advanceTimersByTimeAsync(8000));
  expect(screen.getByText("The privacy statement can't be shown right now.")).toBeOnTheScreen();
  await fireEvent.press(retry()!);
  expect(screen.getByText("Loading…")).toBeOnTheScreen();

  const items = { privacy_statement: { zh: "你的聊天只属于你。" } };
  await act(async () => applyClientSettings({ mode: "snapshot", revision: "1", items }));
  expect(screen.getByText("The privacy statement can't be shown right now.")).toBeOnTheScreen();
  expect(retry()).toBeNull();
  await act(() => changeLanguage("zh-CN"));
  expect(screen.getByText("你的聊天只属于你。")).toBeOnTheScreen();

  await act(async () => resetClientSettings());
  expect(screen.getByText("加载中…")).toBeOnTheScreen();
});

test("the statement leads to the privacy policy inside the app", async () => {
  await changeLanguage("en");
  const page = await openPage("/", { index: PrivacyStatementPage, privacy: Nothing });
  const items = { privacy_statement: { en: "Read the [policy](/privacy) or [write](mailto:a@b.c)." } };
  await act(async () => applyClientSettings({ mode: "snapshot", revision: "2", items }));
  await fireEvent.press(screen.getByRole("link", { name: "write" }));
  expect(page.getPathname()).toBe("/");
  await fireEvent.press(screen.getByRole("link", { name: "policy" }));
  expect([page.getPathname(), openedAddresses]).toEqual(["/privacy", []]);
});
