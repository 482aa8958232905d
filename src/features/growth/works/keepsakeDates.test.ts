import { allDates, keepsakeBounds, keepsakeCalendarMonth, keepsakeToday, selectKeepsakeDate } from "./keepsakeDates";

it.each([
  [2015, 1, 4, "2015-02-28"],
  [2024, 1, 5, "2024-02-29"],
  [2025, 2, 6, "2025-03-31"],
])("lays out month %d-%d in %d weeks", (year, month, weeks, last) => {
  const rows = keepsakeCalendarMonth(year, month);
  expect(rows).toHaveLength(weeks);
  expect(rows.every((row) => row.length === 7)).toBe(true);
  expect(rows.flat().findLast(Boolean)).toBe(last);
});

it("makes a range of two taps in any order, and begins anew with the third", () => {
  const first = selectKeepsakeDate(allDates, "2025-03-10");
  const range = selectKeepsakeDate(first, "2025-03-03");
  expect(range).toEqual({ from: "2025-03-03", until: "2025-03-10" });
  expect(selectKeepsakeDate(range, "2025-03-05")).toEqual({ from: "2025-03-05", until: "" });
});

it("follows the server's calendar", () => {
  expect(keepsakeToday(Date.parse("2025-03-01T17:00:00Z"))).toBe("2025-03-02");
  const day = keepsakeBounds({ from: "2025-03-02", until: "2025-03-02" })!;
  expect(new Date(Number(day.from)).toISOString()).toBe("2025-03-01T16:00:00.000Z");
  expect(day.until - day.from).toBe(86_399_999n);
  expect(keepsakeBounds(allDates)).toEqual({ from: 0n, until: 0n });
  expect(keepsakeBounds({ from: "2025-3-2", until: "" })).toBeUndefined();
});
