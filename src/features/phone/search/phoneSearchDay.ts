import { zonedTimeParts } from "@/core/shared/zonedDates";

const DAY_MS = 86_400_000;
/** More than the offset of any time zone from UTC. */
const WINDOW_MS = 36 * 3_600_000;

/** The calendar day of a moment, as 2026-03-10. Fails for an unknown zone. */
function phoneSearchDay(time: number, timeZone: string): string {
  const parts = zonedTimeParts(time, timeZone, "en-US");
  if (!parts) throw new RangeError(`Unknown time zone: ${timeZone}`);
  return [parts.year, parts.month, parts.day].map((part) => String(part).padStart(2, "0")).join("-");
}

/** The first moment of a day and that of the next day. Null if the day or the time zone doesn't exist. */
export function phoneSearchDateRange(day: string, timeZone: string): { start: number; end: number } | null {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(day)) return null;
  const midnight = Date.parse(`${day}T00:00:00.000Z`);
  if (Number.isNaN(midnight) || utcDay(midnight) !== day) return null;
  try {
    return { start: firstMoment(midnight, timeZone), end: firstMoment(midnight + DAY_MS, timeZone) };
  } catch {
    return null;
  }
}

const utcDay = (time: number) => new Date(time).toISOString().slice(0, 10);

function firstMoment(midnight: number, timeZone: string): number {
  const day = utcDay(midnight);
  let [low, high] = [midnight - WINDOW_MS, midnight + WINDOW_MS];
  while (low < high) {
    const middle = Math.floor((low + high) / 2);
    if (phoneSearchDay(middle, timeZone) < day) low = middle + 1;
    else high = middle;
  }
  return low;
}
