import { startServer, type TestServer } from "@/../server";
import { getCompanionClient } from "@/core/rpc/client";
import { until, wait } from "@/core/shared/waiting.testing";
import { systemClock } from "@/platform/clock";
import { env } from "@/platform/env";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { keyValue } from "@/platform/keyValue";
import { installFileLogs } from "../fileLogs";
import { createDiagnosticCollection, type DiagnosticCollection } from "./diagnosticCollection";

const DAY = "2026-05-20";
const log = Array.from({ length: 20_000 }, (_, line) => `[info] line ${line} ${(line * 7919) % 1000}`).join("\n");
const dayFile = files.join(files.documents, "diagnostics", `${DAY}.log`);

let server: TestServer;
let userId: string;
let accessToken: string;
let collection: DiagnosticCollection;

beforeAll(async () => {
  server = await startServer();
  env.apiBaseUrl = server.url;
  installFileLogs({ setFileSink: () => undefined } as never);
  const { setTimeout: later } = systemClock;
  jest.spyOn(systemClock, "setTimeout").mockImplementation((job, ms) => later(job, ms / 100));
});
afterAll(() => server.close());

beforeEach(async () => {
  const account = server.control.createAccount();
  ({ userId } = account);
  ({ accessToken } = await getCompanionClient().login({ identifier: account.email, password: account.password }));
  await files.writeText(dayFile, log);
});
afterEach(() => {
  collection.dispose();
  platformFaults.reset();
});

const collected = () => server.control.collectedLogs(userId)[0];
const stage = async () => {
  const key = (await keyValue.keys()).find((name) => name.startsWith(`ostrel.diagnosticCollection.${userId}.`));
  return key && (JSON.parse((await keyValue.get(key)) ?? "{}") as { stage?: string }).stage;
};

test.each(["copy", "compress", "upload"])("a log arrives whole although the app ended during %s", async (place) => {
  server.control.requestLog(userId, DAY);
  platformFaults.delay("files", 2);
  collection = createDiagnosticCollection(() => accessToken);
  collection.trigger(true);
  await until(async () => (await stage()) === place || collected());
  collection.dispose();

  platformFaults.reset();
  collection = createDiagnosticCollection(() => accessToken);
  collection.trigger(true);
  await until(collected);
  expect(collected()).toBe(log);
});

test("a log that the server refuses and wants again is sent only now and then", async () => {
  const upload = jest.spyOn(files, "upload").mockResolvedValue({ status: 409 });
  server.control.requestLog(userId, DAY);
  collection = createDiagnosticCollection(() => accessToken);
  collection.trigger(true);
  await until(() => upload.mock.calls.length > 0);
  await wait(150);
  expect(upload).toHaveBeenCalledTimes(1);
  await until(() => upload.mock.calls.length > 1);
  upload.mockRestore();
});

test("a missing log, a full disk and a failed upload each say so, and the upload is tried again", async () => {
  server.control.requestLog(userId, "2020-01-01");
  collection = createDiagnosticCollection(() => accessToken);
  collection.trigger(true);
  await until(() => collected() === "not_found");

  jest.spyOn(files, "freeSpace").mockResolvedValueOnce(1_000);
  server.control.requestLog(userId, DAY);
  collection.trigger(false);
  await until(() => server.control.collectedLogs(userId)[1] === "failed");
  const codes = server.control.received("ReportDiagnosticLogResult", userId).map(({ content }) => content);
  expect(codes.at(-1)).toMatchObject({ failureCode: "disk_full" });

  jest.spyOn(files, "upload").mockRejectedValueOnce(new Error("connection lost"));
  server.control.requestLog(userId, DAY);
  collection.trigger(false);
  await until(() => server.control.collectedLogs(userId)[2] === log);
});
