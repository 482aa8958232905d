import { t } from "@/core/i18n";
import { FALLBACK_IANA_TIME_ZONES, timeZoneDisplayLabel } from "@/core/timeZones/timeZoneLabels";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

// Not every engine lists its zones.
const known = Intl.supportedValuesOf?.("timeZone") ?? [];

export const TIME_ZONE_OPTIONS = [...new Set(["UTC", ...known, ...FALLBACK_IANA_TIME_ZONES])].sort(
  new Intl.Collator().compare,
);

/** The zones whose name, as shown or as known to computers, holds the text. */
export function findTimeZones(text: string): string[] {
  const wanted = text.trim().toLowerCase();
  if (!wanted) return TIME_ZONE_OPTIONS;
  return TIME_ZONE_OPTIONS.filter((zone) =>
    [zone, timeZoneDisplayLabel(zone)].some((name) => name.toLowerCase().includes(wanted)),
  );
}

/** When the zone may be changed again; empty when it may be now. */
export function cooldownText(remaining: number): string {
  if (remaining <= 0) return "";
  if (remaining < HOUR) return t("timeZone.cooldownMinutes", { count: Math.ceil(remaining / MINUTE) });
  if (remaining < DAY) return t("timeZone.cooldownHours", { count: Math.ceil(remaining / HOUR) });
  return t("timeZone.cooldownDays", { count: Math.ceil(remaining / DAY) });
}
