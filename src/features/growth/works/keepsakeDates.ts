/** Calendar days like "2025-03-01", as the server counts them; both empty means all of them. */
export type DateRange = { from: string; until: string };

export const allDates: DateRange = { from: "", until: "" };

const SERVER_OFFSET_MS = 8 * 60 * 60 * 1000;

export const keepsakeToday = (now: number): string => new Date(now + SERVER_OFFSET_MS).toISOString().slice(0, 10);

/** The weeks of a month, counted from 0, each from Sunday on; "" for days of other months. */
export function keepsakeCalendarMonth(year: number, month: number): string[][] {
  const blanks = new Date(Date.UTC(year, month, 1)).getUTCDay();
  const length = new Date(Date.UTC(year, month + 1, 0)).getUTCDate();
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  return Array.from({ length: Math.ceil((blanks + length) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_day, weekday) => {
      const day = week * 7 + weekday - blanks + 1;
      return day < 1 || day > length ? "" : `${year}-${twoDigits(month + 1)}-${twoDigits(day)}`;
    }),
  );
}

/** The range after a tap: the second one closes it, the third begins anew. */
export function selectKeepsakeDate({ from, until }: DateRange, day: string): DateRange {
  if (!from || until) return { from: day, until: "" };
  return day < from ? { from: day, until: from } : { from, until: day };
}

/** The range in milliseconds, 0 where it is open; undefined when a day isn't one. */
export function keepsakeBounds({ from, until }: DateRange): { from: bigint; until: bigint } | undefined {
  const instant = (day: string, time: string) => {
    if (!day) return 0;
    return /^\d{4}-\d{2}-\d{2}$/.test(day) ? Date.parse(`${day}T${time}+08:00`) : NaN;
  };
  const [start, end] = [instant(from, "00:00:00.000"), instant(until, "23:59:59.999")];
  return Number.isNaN(start + end) ? undefined : { from: BigInt(start), until: BigInt(end) };
}
