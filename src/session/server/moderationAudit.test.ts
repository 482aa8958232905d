import { applyClientSettings } from "@/core/settings/clientSettings";
import { env } from "@/platform/env";
import { keyValue } from "@/platform/keyValue";
import { startServer, type TestServer } from "../../../server";
import { useAppStore } from "../store";
import { flushModerationReports, reportPreflightRejection } from "./moderationAudit";

let server: TestServer;
let key: string;
const { bootstrapAuth, login, logout } = useAppStore.getState();
const reported = () =>
  server.control
    .received("ReportContentModerationRejection")
    .map(({ content }) => (content as { eventId: string }).eventId);
const flush = () => {
  const { userId, accessToken } = useAppStore.getState();
  return flushModerationReports(userId, accessToken);
};
const aRecord = (eventId: string, change = {}) => ({
  eventId,
  revision: "1",
  occurredAt: 1_700_000_000_000,
  categories: ["other"],
  ruleIds: ["example"],
  ...change,
});

beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  env.apiBaseUrl = server.url;
  const { email, password, userId } = server.control.createAccount();
  key = `ostrel_moderation_audit_v1:${userId}`;
  await bootstrapAuth();
  await login(email, password);
  applyClientSettings({ mode: "snapshot", revision: "1", items: { content_moderation: { audit_enabled: true } } });
});
afterAll(() => server.close());

test("damaged records are kept aside, refused ones dropped, and the others reach the server in their order", async () => {
  const damaged = [null, aRecord("fraction", { occurredAt: 1.5 }), aRecord("no list", { ruleIds: "example" })];
  await keyValue.set(key, JSON.stringify([aRecord("refused"), ...damaged, aRecord("first"), aRecord("second")]));
  server.control.fault({ at: "ReportContentModerationRejection", does: "refuse", code: "invalid_argument" });
  await flush();
  expect(reported()).toEqual(["first", "second"]);
  expect(await keyValue.get(key)).toBeNull();
  expect(await keyValue.get(`${key}:damaged`)).toContain("no list");
});

test("what can't be sent waits, and a record made while nobody is signed in isn't kept", async () => {
  await keyValue.set(key, JSON.stringify([aRecord("waiting")]));
  server.control.fault({ at: "ReportContentModerationRejection", does: "refuse", code: "unavailable" });
  await flush();
  expect(await keyValue.get(key)).toContain("waiting");
  await logout();
  reportPreflightRejection({ categories: ["other"], ruleIds: ["late"] }, "1", 0);
  await flush();
  expect(await keyValue.get(key)).not.toContain("late");
  expect(reported()).not.toContain("waiting");
});
