/*
 * Turns a time zone id into the texts that the user reads. The label comes from the Chinese names
 * or from the id itself, depending on the current locale. The offset and the description come from
 * the `featured` table, whose keys also give the list of zones on offer, so reordering the table
 * reorders that list.
 */
import { currentLocale, t } from "../i18n";
import { chineseZoneNames } from "./chineseZoneNames";

/** Standard offsets: they don't follow daylight saving time. */
const featured = {
  "Asia/Shanghai": { offset: "UTC+8", description: "shanghai" },
  "Asia/Tokyo": { offset: "UTC+9", description: "tokyo" },
  "Asia/Singapore": { offset: "UTC+8", description: "singapore" },
  "Asia/Hong_Kong": { offset: "UTC+8", description: "hongKong" },
  "Asia/Taipei": { offset: "UTC+8", description: "taipei" },
  "Asia/Seoul": { offset: "UTC+9", description: "seoul" },
  "Asia/Bangkok": { offset: "UTC+7", description: "bangkok" },
  "Asia/Jakarta": { offset: "UTC+7", description: "jakarta" },
  "Asia/Kuala_Lumpur": { offset: "UTC+8", description: "kualaLumpur" },
  "Asia/Kolkata": { offset: "UTC+5:30", description: "kolkata" },
  "Asia/Dubai": { offset: "UTC+4", description: "dubai" },
  "Europe/London": { offset: "UTC+0", description: "london" },
  "Europe/Berlin": { offset: "UTC+1", description: "berlin" },
  "Europe/Paris": { offset: "UTC+1", description: "paris" },
  "Europe/Moscow": { offset: "UTC+3", description: "moscow" },
  "Africa/Cairo": { offset: "UTC+2", description: "cairo" },
  "Africa/Johannesburg": { offset: "UTC+2", description: "johannesburg" },
  "America/New_York": { offset: "UTC-5", description: "newYork" },
  "America/Los_Angeles": { offset: "UTC-8", description: "losAngeles" },
  "America/Chicago": { offset: "UTC-6", description: "chicago" },
  "America/Toronto": { offset: "UTC-5", description: "toronto" },
  "America/Mexico_City": { offset: "UTC-6", description: "mexicoCity" },
  "America/Sao_Paulo": { offset: "UTC-3", description: "saoPaulo" },
  "Australia/Sydney": { offset: "UTC+10", description: "sydney" },
  "Pacific/Auckland": { offset: "UTC+12", description: "auckland" },
};

/** For platforms that don't tell which zones they know. */
export const FALLBACK_IANA_TIME_ZONES = Object.keys(chineseZoneNames);

/** The zones that a new user is offered, in this order. */
export const FEATURED_TIME_ZONES = Object.keys(featured);

type FeaturedTimeZoneLabel = { label: string; offset: string; description: string };

export function timeZoneDisplayLabel(timeZone: string): string {
  const spaced = timeZone.replaceAll("_", " ");
  // A zone without a Chinese name falls back to its id with spaces: "Mars/Olympus_Mons" reads
  // "Mars/Olympus Mons".
  if (currentLocale() === "zh-CN") return chineseZoneNames[timeZone] ?? spaced;
  // Shanghai is the only zone with an English name of its own; "America/New_York" becomes
  // "America/New York".
  return timeZone === "Asia/Shanghai" ? "Beijing Time" : spaced;
}

export function featuredTimeZoneLabel(timeZone: string): FeaturedTimeZoneLabel {
  const label = timeZoneDisplayLabel(timeZone);
  const zone = isFeatured(timeZone) ? featured[timeZone] : undefined;
  // Outside the table the raw id, underscores included, takes the place of the offset, and the
  // description is empty.
  if (!zone) return { label, offset: timeZone, description: "" };
  return { label, offset: zone.offset, description: t(`timeZone.featuredDescriptions.${zone.description}`) };
}

/**
 * `Object.hasOwn` ignores inherited names, so "toString" doesn't pass for a zone. The type guard
 * is what allows `featured` to be indexed with a plain string.
 */
const isFeatured = (timeZone: string): timeZone is keyof typeof featured => Object.hasOwn(featured, timeZone);
