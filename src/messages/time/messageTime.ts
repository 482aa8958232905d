import { systemClock } from "@/platform/clock";

type ZonedParts = {
  year: number;
  /** 1 to 12. */
  month: number;
  day: number;
  hour: number;
  minute: number;
  /** 0 for Sunday. */
  weekday: number;
  /** Days since the first of January 1970. */
  dayOrdinal: number;
};

const DAY_MS = 86_400_000;

/** A formatter is costly to make and every row wants one. Only those of the latest zone and language are kept. */
const formatters = { owner: "", byOptions: new Map<string, Intl.DateTimeFormat>() };

function messageFormatter(timeZone: string, locale: string, options: Intl.DateTimeFormatOptions) {
  const owner = `${locale} ${timeZone}`;
  if (formatters.owner !== owner) {
    formatters.owner = owner;
    formatters.byOptions.clear();
  }
  const key = JSON.stringify(options);
  const known = formatters.byOptions.get(key);
  if (known) return known;
  const formatter = new Intl.DateTimeFormat(locale, { ...options, timeZone });
  formatters.byOptions.set(key, formatter);
  return formatter;
}

/** The calendar and the clock of a zone; null where the platform doesn't know the zone. */
export function zonedTimeParts(time: number, timeZone: string, locale: string): ZonedParts | null {
  try {
    const parts = messageFormatter(timeZone, locale, {
      numberingSystem: "latn",
      year: "numeric",
      month: "numeric",
      day: "numeric",
      hour: "numeric",
      minute: "2-digit",
      hourCycle: "h23",
    }).formatToParts(time);
    const read = (type: string) => Number.parseInt(parts.find((part) => part.type === type)?.value ?? "0", 10);
    const [year, month, day, minute] = [read("year"), read("month"), read("day"), read("minute")];
    // Hermes counts the hours of a whole day from 1 to 24 on some phones.
    const hour = read("hour") % 24;
    if (!year || !month || !day || Number.isNaN(hour) || Number.isNaN(minute)) return null;
    const midnight = new Date(Date.UTC(year, month - 1, day));
    return {
      year,
      month,
      day,
      hour,
      minute,
      weekday: midnight.getUTCDay(),
      dayOrdinal: Math.floor(midnight.getTime() / DAY_MS),
    };
  } catch {
    return null;
  }
}

/** The zone itself, or UTC where the platform doesn't know it. */
function usableZone(timeZone: string, locale: string): string {
  const zone = timeZone.trim();
  return zone && zonedTimeParts(systemClock.now(), zone, locale) ? zone : "UTC";
}

/** When a message was written, as short as the reader can still place it: 22:15, yesterday, a weekday, a date. */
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
  const format = (options: Intl.DateTimeFormatOptions) => messageFormatter(zone, locale, options).format(time);
  const clock = [then.hour, then.minute].map((part) => String(part).padStart(2, "0")).join(":");
  if (then.year !== now.year) return `${format({ year: "numeric", month: "numeric", day: "numeric" })} ${clock}`;
  const daysAgo = now.dayOrdinal - then.dayOrdinal;
  if (daysAgo <= 0) return clock;
  if (daysAgo === 1) return `${yesterday} ${clock}`;
  const daysSinceMonday = (now.weekday + 6) % 7;
  if (daysAgo <= daysSinceMonday) return `${format({ weekday: "short" })} ${clock}`;
  return `${format({ month: "numeric", day: "numeric" })} ${clock}`;
}

/** Equal for two moments of one calendar day in the zone. */
export function messageDayKey(time: number | undefined, timeZone: string, locale: string): string {
  const parts = time ? zonedTimeParts(time, usableZone(timeZone, locale), locale) : null;
  return parts ? `${parts.year}-${parts.month}-${parts.day}` : "";
}

export function formatMessageDate(time: number | undefined, timeZone: string, locale: string): string {
  if (!time) return "";
  const options: Intl.DateTimeFormatOptions = { year: "numeric", month: "short", day: "numeric", weekday: "short" };
  return messageFormatter(usableZone(timeZone, locale), locale, options).format(time);
}
