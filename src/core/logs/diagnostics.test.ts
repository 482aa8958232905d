/*
 * Tests the path of a log record from the console to the day's file, along with masking and the
 * studio log subscribers. The `FileLogWriter` tests run on an in-memory storage from `setUp` with
 * limits of a few bytes, so that wrapping and dropping can be checked by exact text. The console
 * test instead installs the real capture and file logs on the test platform, where it injects a
 * fault and moves a fake clock. Its steps build on each other, so their order matters.
 */
import { appState } from "@/platform/appState.node";
import { createFakeClock } from "@/platform/clock.testing";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { keyValue } from "@/platform/keyValue";
import { copyDiagnosticLog, installFileLogs } from "./fileLogs";
import { FileLogWriter, logDate, type LogFileStorage, type LogPosition } from "./fileLogWriter";
import { maskSecrets } from "./secrets";
import { installSessionLogs, type SessionLogRecord } from "./sessionLogs";
import { logStudio, subscribeStudioLogs } from "./studioLogs";

const DAY = 24 * 60 * 60 * 1000;
/**
 * Local time, as in `logDate`; the month counts from 0, so this is 20 May. At noon, a clock change
 * of an hour can't push `dayBefore` onto a neighbouring date.
 */
const noon = new Date(2026, 4, 20, 12).getTime();
const dayBefore = (days: number) => noon - days * DAY;

function record(text: string, recordedAt = noon): SessionLogRecord {
  return { recordedAt, content: new TextEncoder().encode(text), level: "info" };
}

/** Keeps day files in memory, so that a test can limit them to a few bytes. */
function setUp({ limits = { file: 1000, queue: 1000 }, dates = [] as string[], position = undefined as unknown } = {}) {
  // Content is held as text and offsets count characters, which equals bytes only while the tests
  // write plain ASCII.
  const written = new Map(dates.map((date) => [date, ""]));
  let saved = position;
  let failure: Error | undefined;
  const storage: LogFileStorage = {
    dates: async () => [...written.keys()],
    remove: async (date) => void written.delete(date),
    loadPosition: async () => saved,
    savePosition: async (next: LogPosition) => void (saved = next),
    async open(date) {
      written.set(date, written.get(date) ?? "");
      return {
        size: written.get(date)!.length,
        close: async () => undefined,
        async write(offset, bytes) {
          // Thrown before the text changes, so a failed write leaves the file as it was.
          if (failure) throw failure;
          const before = written.get(date)!;
          const text = new TextDecoder().decode(bytes);
          // Overwrites in place and fills a gap with spaces, so a wrong offset shows up in the
          // text. Writing "cccc" at 0 over "aaaabbbb" gives "ccccbbbb".
          written.set(date, before.slice(0, offset).padEnd(offset) + text + before.slice(offset + text.length));
        },
      };
    },
  };
  return {
    writer: new FileLogWriter(storage, limits),
    written,
    savedPosition: () => saved,
    failWith: (error?: Error) => (failure = error),
  };
}

const today = logDate(noon);

test("a full file is overwritten from its start, never across its end, and goes on there after a restart", async () => {
  // "aaaa" and "bbbb" fill 8 of 10 bytes. "cccc" would end at 12, so it goes to offset 0 unsplit,
  // and the next write belongs at 4.
  const { writer, written, savedPosition } = setUp({ limits: { file: 10, queue: 100 } });
  ["aaaa", "bbbb", "cccc"].forEach((text) => writer.enqueue(record(text)));
  await writer.flush();
  expect([written.get(today), savedPosition()]).toEqual(["ccccbbbb", { date: today, offset: 4 }]);

  const restarted = setUp({ dates: [today], position: { date: today, offset: 4 } });
  // Set before the flush opens the file, so its size is 6 and the saved offset 4 is accepted.
  // "new" then replaces the last two characters and adds one.
  restarted.written.set(today, "oldold");
  restarted.writer.enqueue(record("new"));
  await restarted.writer.flush();
  expect(restarted.written.get(today)).toBe("oldonew");
});

test.each([["a larger offset than the file"], ["text"]])(
  "a damaged position (%s) starts the file anew",
  async (kind) => {
    // "x" isn't a position at all, while 99 lies beyond the empty file. If 99 were used, 99 spaces
    // would stand before "new".
    const position = kind === "text" ? "x" : { date: today, offset: 99 };
    const { writer, written } = setUp({ dates: [today], position });
    writer.enqueue(record("new"));
    await writer.flush();
    expect(written.get(today)).toBe("new");
  },
);

test("seven days are kept, and a record from before them is dropped and counted", async () => {
  const dates = [1, 2, 3, 4, 5, 6, 7].map((days) => logDate(dayBefore(days)));
  const { writer, written } = setUp({ dates });
  writer.enqueue(record("today"));
  // With today and the six days before it kept, a date nine days back comes eighth and is refused.
  // The queue is then empty, so the loss is only reported by the next flush.
  writer.enqueue(record("clock set back", dayBefore(9)));
  await writer.flush();
  expect([...written.keys()].sort()).toEqual([...dates.slice(0, 6), today].sort());
  writer.enqueue(record("next"));
  await writer.flush();
  expect(written.get(today)).toMatch(/^today\S+Z \[warn] \[Ostrel file logs] dropped 1 records\nnext$/);
});

test("lost records are counted in the next batch that gets through", async () => {
  const { writer, written, failWith } = setUp({ limits: { file: 1000, queue: 10 } });
  // Four losses add up: this record has 21 bytes for a queue of 10, "aaaa" makes room for "cccc",
  // and the failed write takes "bbbb" and "cccc". The count is lowered only after a successful
  // write, so "d" carries all four and "e" carries no notice.
  writer.enqueue(record("larger than the queue"));
  ["aaaa", "bbbb", "cccc"].forEach((text) => writer.enqueue(record(text)));
  failWith(new Error("disk full"));
  await expect(writer.flush()).rejects.toThrow("disk full");
  failWith();
  writer.enqueue(record("d"));
  await writer.flush();
  writer.enqueue(record("e"));
  await writer.flush();
  expect(written.get(today)).toMatch(/^\S+ \[warn] \[Ostrel file logs] dropped 4 records\nde$/);
});

test("what opens an account is masked, and what was looked for", () => {
  // Each key is an input and its value the expected output. Query parameters can contain quotes,
  // line breaks and even a line like " at home", so masking must not stop there but only at the
  // real stack lines, which have to survive.
  const cases = {
    "Authorization: Bearer abc.def-1": "Authorization: Bearer ***",
    "GET /content?token=s3cret&size=1": "GET /content?token=***&size=1",
    '{"accessToken":"abc","name":"Ada"}': '{"accessToken":"***","name":"Ada"}',
    '{"password":"a \\" b, c","id":1}': '{"password":"***","id":1}',
    '"{\\"refresh_token\\":\\"abc\\",\\"id\\":1}"': '"{\\"refresh_token\\":\\"***\\",\\"id\\":1}"',
    "used 1500 tokens: fine": "used 1500 tokens: fine",
    "Error: Failed query: select 1\nparams: %my, cat%,2\n    at run":
      "Error: Failed query: select 1\nparams: ***\n    at run",
    'Error: Failed query: select 1\nparams: the "cat", she said,\n at home,2\n    at run\n    at main':
      "Error: Failed query: select 1\nparams: ***\n    at run\n    at main",
    '{"error":"Failed query: select \\"a\\"\\nparams: the \\"cat\\\\\\",\\n at home","id":1}':
      '{"error":"Failed query: select \\"a\\"\\nparams: ***","id":1}',
  };
  expect(Object.keys(cases).map(maskSecrets)).toEqual(Object.values(cases));
});

test("console output reaches the day's file, and a failing disk never reaches the code that logs", async () => {
  // `runCollectionTask` relies on this exact message to keep a task open instead of reporting a
  // failure.
  await expect(copyDiagnosticLog("2026-05-20", async () => undefined)).rejects.toThrow("log_export_not_ready");
  const silent = jest.spyOn(console, "warn").mockImplementation(() => undefined);
  const capture = installSessionLogs();
  expect(installSessionLogs()).toBe(capture);
  console.warn("before the files", { password: "hunter2" });

  const clock = createFakeClock(Date.now());
  // Opening fails before `writeBatch` takes anything from the queue, so the first record isn't
  // lost and still begins the file below.
  platformFaults.next("files.open", new Error("disk full"));
  installFileLogs(capture, clock);
  const readDay = (date: string) => copyDiagnosticLog(date, (uri) => files.readText(uri));
  await expect(readDay(logDate(Date.now()))).rejects.toThrow("disk full");
  // Values that `JSON.stringify` throws on or would write out at length: a cycle, a bigint and raw
  // bytes.
  const circular: Record<string, unknown> = {};
  circular.self = circular;
  console.warn("after the failure", circular, 10n, new Uint8Array(3));
  await clock.advance(40_000);

  const text = await readDay(logDate(Date.now()));
  expect(text).toMatch(/^\S+Z \[warn] before the files \{"password":"\*\*\*"}\n/);
  expect(text).toContain(`[warn] after the failure [object Object] "10" "[3 bytes]"\n`);
  expect(capture.snapshot()).toMatchObject({ content: text, truncated: false });
  // The offset counts bytes and equals the text's length because the text is ASCII and the file
  // hasn't wrapped.
  expect(JSON.parse((await keyValue.get("ostrel.diagnosticTextLogPosition"))!)).toMatchObject({ offset: text.length });
  await expect(readDay("2020-01-01")).rejects.toThrow("log_export_no_today");
  await expect(readDay("2020-1-01")).rejects.toThrow("log_export_invalid_date");

  // Returns the path itself, so the file can be read again after the job has ended.
  const uri = await copyDiagnosticLog(logDate(Date.now()), async (file) => file);
  console.warn("to the background");
  appState.set(false);
  // Advancing by 0 lets pending work run without time passing, so a write due later can't be what
  // brings the text. The loop ends only once the text is in the file.
  while (!(await files.readText(uri)).includes("to the background")) await clock.advance(0);
  silent.mockRestore();
});

test("studio logs reach every subscriber, also past one that fails", () => {
  const silent = jest.spyOn(console, "info").mockImplementation(() => undefined);
  const seen = jest.fn();
  // The failing subscriber comes first, so `seen` is only reached if the error is caught for each
  // subscriber.
  const stops = [subscribeStudioLogs(() => fail()), subscribeStudioLogs(seen)];
  logStudio("connection.closed", { error: "gone" });
  stops.forEach((stop) => stop());
  logStudio("unheard");
  // A single call also proves that "unheard", logged after both stopped, reached nobody.
  expect(seen.mock.calls).toEqual([[expect.objectContaining({ stage: "connection.closed", level: "error" })]]);
  silent.mockRestore();
});

function fail(): never {
  throw new Error("subscriber failed");
}
