import { runInThisContext } from "node:vm";
import { fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import { feedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { env } from "@/platform/env";
import { useAppStore } from "@/session/store";
import { ThemeProvider } from "@/slots/theme";
import { startServer, type TestServer } from "../../../../server";
import { LegacyMemoryImport } from "./LegacyMemoryImport";

// Dialogs draw nothing until the device has reported its safe-area insets.
jest.mock(
  "react-native-safe-area-context",
  () => jest.requireActual("react-native-safe-area-context/jest/mock").default,
);

let server: TestServer;
let open: () => ReturnType<typeof render>;
const text = (key: string, values?: object) => t(`chat.legacyMemoryImport.${key}`, { ...values });
const press = async (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const toast = () => feedback.getSnapshot().entry?.options.text;

beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  // React Native's test setup replaces these, so the test needs Node's own to reach the server.
  for (const name of ["fetch", "Headers", "Request", "Response"]) {
    Object.assign(globalThis, { [name]: runInThisContext(name) });
  }
  server = await startServer();
  env.apiBaseUrl = server.url;
});
afterAll(() => server.close());

beforeEach(async () => {
  server.control.clearFaults();
  feedback.clear();
  const account = server.control.createAccount({ legacy_account: true });
  const { id } = server.control.addBeing(account.userId);
  await useAppStore.getState().logout();
  await useAppStore.getState().login(account.email, account.password);
  open = () =>
    render(
      <ThemeProvider>
        <LegacyMemoryImport being={{ beingId: id, beingName: "Mira" } as BeingIdentity} />
      </ThemeProvider>,
    );
  await open();
});

test("memories come once; a second time only when the user insists", async () => {
  await press(text("button"));
  await screen.findByText(text("confirmCount", { count: 12, name: "Mira" }));
  await press(text("import"));
  await waitFor(() => expect(toast()).toBe(text("imported", { count: 12 })));

  feedback.clear();
  await press(text("button"));
  await screen.findByText(text("confirmCount", { count: 12, name: "Mira" }));
  await press(text("import"));
  await screen.findByText(text("duplicatesMessage"));
  expect(toast()).toBeUndefined();
  await press(text("importAgain"));
  await waitFor(() => expect(toast()).toBe(text("imported", { count: 12 })));
});

test("memories that can't be counted can be imported all the same", async () => {
  server.control.fault({ at: "PreviewLegacyMemories", does: "refuse", code: "unavailable" });
  await press(text("button"));
  await screen.findByText(text("confirmUncounted", { name: "Mira" }));
  await press(text("import"));
  await waitFor(() => expect(toast()).toBe(text("imported", { count: 12 })));
});

test("who closes the drawer and opens it again finds the import still running", async () => {
  server.control.fault({ at: "ImportLegacyMemories", does: "delay", ms: 200 });
  await press(text("button"));
  await screen.findByText(text("confirmCount", { count: 12, name: "Mira" }));
  await press(text("import"));
  await screen.unmount();
  await open();
  expect(screen.getByRole("button", { name: text("importing") })).toBeDisabled();
  await waitFor(() => expect(toast()).toBe(text("imported", { count: 12 })));
  expect(screen.getByRole("button", { name: text("button") })).toBeEnabled();
});
