import { act, createElement } from "react";
import { createRoot } from "test-renderer";
import { env } from "@/platform/env";
import { saveRefreshToken } from "@/session/signIn/sessionKeys";
import { startServer, type TestServer } from "../../../server";
import { useClientCompatibilityGate, type ClientCompatibilityGate } from "./compatibilityGate";

let server: TestServer;
beforeAll(async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  server = await startServer();
  env.apiBaseUrl = server.url;
});
afterAll(() => server.close());

test("the server decides whether this build goes on; without it a stored session does", async () => {
  const { control } = server;
  const checks = () => control.received("CheckClientCompatibility").length;
  let gate: ClientCompatibilityGate | undefined;
  function Gate({ enabled }: { enabled: boolean }) {
    gate = useClientCompatibilityGate(enabled);
    return null;
  }
  const root = createRoot();
  await act(async () => root.render(createElement(Gate, { enabled: false })));
  expect([gate?.status, gate?.canMountRoutes, checks()]).toEqual(["checking", false, 0]);

  await act(async () => root.render(createElement(Gate, { enabled: true })));
  // While the first check runs, retries share it.
  await act(async () => void (await Promise.all([gate?.retry(), gate?.retry()])));
  expect([gate?.status, gate?.canMountRoutes, checks()]).toEqual(["compatible", true, 1]);

  const checkAgain = async () => {
    await act(async () => gate?.retry());
    return [gate?.status, gate?.canMountRoutes];
  };
  control.requireAppVersion("2.1.0");
  expect(await checkAgain()).toEqual(["unsupported", false]);
  expect(gate?.minimumSupportedAppVersion).toBe("2.1.0");
  control.fault({ at: "CheckClientCompatibility", does: "refuse", reason: "auth.appVersionUnsupported" });
  expect(await checkAgain()).toEqual(["unsupported", false]);

  control.fault({ at: "CheckClientCompatibility", does: "drop", times: 4 });
  await saveRefreshToken("  ");
  expect(await checkAgain()).toEqual(["unavailable", false]);
  await saveRefreshToken("token");
  expect(await checkAgain()).toEqual(["unavailable", true]);
  await act(async () => root.unmount());
});
