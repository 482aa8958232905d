import { systemClock } from "@/platform/clock";
import { device } from "@/platform/device";
import { currentLocale } from "../i18n";

/*
 * All dates and clock times are written here.
 *
 *   formatInZone(time, me.timeZone, currentLocale(), { month: "long", day: "numeric", hour: "2-digit", minute: "2-digit" })
 *   localDay(time, me.timeZone), localMoment(time, me.timeZone): the usual forms; without a zone, as the device's clock
 *
 * Times of what was said and done in the app are shown in the profile's zone, wherever the device is.
 *
 * Name the fields: with a `dateStyle` Chinese dates read 2026/1/5 on some phones. A zone that this phone doesn't know
 * counts as UTC, and midnight reads 00:00 on every phone.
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

/** Kept, because a formatter is slow to create and every row needs one at each render. */
const formatters = new Map<string, Intl.DateTimeFormat>();
const MOST_FORMATTERS = 50;

export function dateFormatter(locale: string | undefined, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = JSON.stringify([locale, options]);
  const known = formatters.get(key);
  if (known) return known;
  // Android has no date formats for "zh-CN" and would use the device's language instead.
  // eslint-disable-next-line no-restricted-properties -- All other code uses this function.
  const formatter = new Intl.DateTimeFormat(locale === "zh-CN" ? "zh-Hans-CN" : locale, options);
  if (formatters.size >= MOST_FORMATTERS) formatters.clear();
  formatters.set(key, formatter);
  return formatter;
}

// Without this cycle some phones call midnight 24:00.
const formatterFor = (timeZone: string, locale: string, options: Intl.DateTimeFormatOptions) =>
  dateFormatter(locale, { hourCycle: "h23", ...options, timeZone });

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

const usableZones = new Map<string, string>();

/** The zone itself, or UTC where the platform doesn't know it. */
export function usableZone(timeZone: string, locale: string): string {
  const asked = timeZone.trim();
  const known = usableZones.get(asked);
  if (known) return known;
  const usable = asked && zonedTimeParts(systemClock.now(), asked, locale) ? asked : "UTC";
  usableZones.set(asked, usable);
  return usable;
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

/** The device's current time zone. A formatter without a zone would keep the zone in which it was created. */
function deviceZone(): string | undefined {
  const zone = device.timeZone();
  return zone && usableZone(zone, currentLocale()) === zone ? zone : undefined;
}

/** The moment as the device's own clock shows it. */
export const formatHere = (time: number | bigint, options: Intl.DateTimeFormatOptions) =>
  time
    ? dateFormatter(currentLocale(), { hourCycle: "h23", ...options, timeZone: deviceZone() }).format(Number(time))
    : "";

const formatLocally = (time: number | bigint, timeZone: string | undefined, options: Intl.DateTimeFormatOptions) =>
  timeZone === undefined ? formatHere(time, options) : formatInZone(time, timeZone, currentLocale(), options);

const day = { year: "numeric", month: "short", day: "numeric" } as const;

/** 2026年1月5日, Jan 5, 2026 */
export const localDay = (time: number | bigint, timeZone?: string) => formatLocally(time, timeZone, day);

/** 2026年1月5日 13:37, Jan 5, 2026, 13:37 */
export const localMoment = (time: number | bigint, timeZone?: string) =>
  formatLocally(time, timeZone, { ...day, hour: "2-digit", minute: "2-digit" });

/** The month, from 1 to 12, as it is written beside its year: 12, December */
export const monthName = (year: number, month: number): string =>
  currentLocale() === "en" ? formatInZone(Date.UTC(year, month - 1), "UTC", "en", { month: "long" }) : String(month);
