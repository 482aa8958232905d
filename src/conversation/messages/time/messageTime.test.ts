import { formatMessageDate, formatMessageTime, messageDayKey } from "./messageTime";

/** The timestamp of a local time in Shanghai (UTC+8). */
const shanghai = (text: string) => Date.parse(`${text}:00+08:00`);

afterEach(() => jest.useRealTimers());

it.each([
  ["just now", "2026-05-13T10:00", "2026-05-13T00:05", "00:05"],
  ["from a clock ahead of ours", "2026-05-13T23:59", "2026-05-14T00:02", "00:02"],
  ["yesterday", "2026-05-13T10:00", "2026-05-12T22:15", "Yesterday 22:15"],
  ["earlier this week", "2026-05-13T10:00", "2026-05-11T09:30", "Mon 09:30"],
  ["last Sunday", "2026-05-13T10:00", "2026-05-10T09:30", "5/10 09:30"],
  ["Saturday, on a Monday", "2026-05-11T10:00", "2026-05-09T09:30", "5/9 09:30"],
  ["Monday, on a Sunday", "2026-05-17T10:00", "2026-05-11T09:30", "Mon 09:30"],
  ["last night, on New Year's Day", "2027-01-01T08:00", "2026-12-31T23:30", "12/31/2026 23:30"],
])("tells the time of a message %s", (_, now, sent, text) => {
  jest.useFakeTimers({ now: shanghai(now) });
  expect(formatMessageTime(shanghai(sent), " Asia/Shanghai ", "en", "Yesterday")).toBe(text);
});

it("calls midnight 00:00 on phones that call it 24:00", () => {
  const { formatToParts } = Intl.DateTimeFormat.prototype;
  jest.spyOn(Intl.DateTimeFormat.prototype, "formatToParts").mockImplementation(function (this: unknown, time) {
    const parts = formatToParts.call(this as Intl.DateTimeFormat, time);
    return parts.map((part) => (part.type === "hour" && Number(part.value) === 0 ? { ...part, value: "24" } : part));
  });
  jest.useFakeTimers({ now: shanghai("2026-05-13T10:00") });
  expect(formatMessageTime(shanghai("2026-05-13T00:05"), "Asia/Shanghai", "en", "")).toBe("00:05");
  jest.restoreAllMocks();
});

it("parts the days where the reader's own night falls, not the machine's", () => {
  const [before, after] = [shanghai("2026-05-12T23:50"), shanghai("2026-05-13T00:10")];
  expect([before, after].map((time) => messageDayKey(time, "Asia/Shanghai", "zh-CN"))).toEqual([
    "2026-5-12",
    "2026-5-13",
  ]);
  expect(messageDayKey(before, "UTC", "en")).toBe(messageDayKey(after, "UTC", "en"));
  expect(formatMessageDate(after, "Asia/Shanghai", "zh-CN")).toBe("2026年5月13日周三");
});

it("falls back to UTC for a zone that nobody knows, and shows nothing without a time", () => {
  jest.useFakeTimers({ now: Date.parse("2026-05-13T12:00Z") });
  const noon = Date.parse("2026-05-13T11:00Z");
  for (const zone of ["", "Mars/Olympus"]) {
    expect(formatMessageTime(noon, zone, "en", "")).toBe("11:00");
    expect(formatMessageDate(noon, zone, "en")).toBe("Wed, May 13, 2026");
  }
  expect([formatMessageTime(0, "UTC", "en", ""), messageDayKey(undefined, "UTC", "en")]).toEqual(["", ""]);
});
