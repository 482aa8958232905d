import { formatInZone, usableZone, zonedTimeParts } from "@/core/shared/zonedDates";
import { systemClock } from "@/platform/clock";

/** When a message was written, in the shortest clear form: the time, "yesterday", a weekday, or a date. */
export function formatMessageTime(
  time: number | undefined,
  timeZone: string,
  locale: string,
  yesterday: string,
): string {
  if (!time) return "";
  const zone = usableZone(timeZone, locale);
  const now = zonedTimeParts(systemClock.now(), zone, locale);
  const then = zonedTimeParts(time, zone, locale);
  if (!now || !then) return "";
  const format = (options: Intl.DateTimeFormatOptions) => formatInZone(time, zone, locale, options);
  const clock = [then.hour, then.minute].map((part) => String(part).padStart(2, "0")).join(":");
  if (then.year !== now.year) return `${format({ year: "numeric", month: "numeric", day: "numeric" })} ${clock}`;
  const daysAgo = now.dayOrdinal - then.dayOrdinal;
  if (daysAgo <= 0) return clock;
  if (daysAgo === 1) return `${yesterday} ${clock}`;
  const daysSinceMonday = (now.weekday + 6) % 7;
  if (daysAgo <= daysSinceMonday) return `${format({ weekday: "short" })} ${clock}`;
  return `${format({ month: "numeric", day: "numeric" })} ${clock}`;
}

/** The same text for all times of one calendar day in the time zone. */
export function messageDayKey(time: number | undefined, timeZone: string, locale: string): string {
  const parts = time ? zonedTimeParts(time, usableZone(timeZone, locale), locale) : null;
  return parts ? `${parts.year}-${parts.month}-${parts.day}` : "";
}

export function formatMessageDate(time: number | undefined, timeZone: string, locale: string): string {
  if (!time) return "";
  const options: Intl.DateTimeFormatOptions = { year: "numeric", month: "short", day: "numeric", weekday: "short" };
  return formatInZone(time, timeZone, locale, options);
}
