import { currentLocale } from "@/core/i18n";
import { dateFormatter, usableZone } from "@/core/shared/zonedDates";
import { device } from "@/platform/device";

/**
 * Formats hours and minutes with the device's 12- or 24-hour setting, or with the locale's usual one if the device has
 * none. `timeZone` is the one in which the user reads all messages.
 */
export function clockFormat(locale: string, timeZone: string): (time: number) => string {
  const isWhole = device.uses24HourClock() ?? !dateFormatter(locale, { hour: "2-digit" }).resolvedOptions().hour12;
  const format = dateFormatter(locale, {
    hour: "2-digit",
    minute: "2-digit",
    // Without this cycle some phones call midnight 24:00.
    hourCycle: isWhole ? "h23" : "h12",
    timeZone: usableZone(timeZone, locale),
  });
  return (time) => format.format(time);
}

/** The device's locale if it matches the app's language: the clock format of English depends on the country. */
export function clockLocale(): string {
  const [own] = device.locales();
  const language = currentLocale();
  return own && language.startsWith(own.languageCode ?? "-") ? own.languageTag : language;
}
