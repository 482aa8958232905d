import { systemClock } from "@/platform/clock";

/*
 * Dates and clock times in the zone of the user's profile.
 *
 *   formatInZone(time, me.timeZone, currentLocale(), { month: "long", day: "numeric", hour: "2-digit", minute: "2-digit" })
 *
 * A zone that this phone doesn't know counts as UTC, and midnight reads 00:00 on every phone.
 */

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

function formatterFor(timeZone: string, locale: string, options: Intl.DateTimeFormatOptions) {
  const owner = `${locale} ${timeZone}`;
  if (formatters.owner !== owner) {
    formatters.owner = owner;
    formatters.byOptions.clear();
  }
  const key = JSON.stringify(options);
  const known = formatters.byOptions.get(key);
  if (known) return known;
  // Without this cycle some phones call midnight 24:00.
  const formatter = new Intl.DateTimeFormat(locale, { hourCycle: "h23", ...options, timeZone });
  formatters.byOptions.set(key, formatter);
  return formatter;
}

/** The calendar and the clock of a zone; null where the platform doesn't know the zone. */
export function zonedTimeParts(time: number, timeZone: string, locale: string): ZonedParts | null {
  try {
    const parts = formatterFor(timeZone, locale, {
      numberingSystem: "latn",
      year: "numeric",
      month: "numeric",
      day: "numeric",
      hour: "numeric",
      minute: "2-digit",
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

let lastZone = { asked: "", usable: "UTC" };

/** The zone itself, or UTC where the platform doesn't know it. */
export function usableZone(timeZone: string, locale: string): string {
  const asked = timeZone.trim();
  if (asked !== lastZone.asked) {
    lastZone = { asked, usable: asked && zonedTimeParts(systemClock.now(), asked, locale) ? asked : "UTC" };
  }
  return lastZone.usable;
}

/** The moment as the zone's calendar and clock show it; empty for 0, which stands for "never". */
export function formatInZone(
  time: number | bigint,
  timeZone: string,
  locale: string,
  options: Intl.DateTimeFormatOptions,
): string {
  return time ? formatterFor(usableZone(timeZone, locale), locale, options).format(Number(time)) : "";
}
