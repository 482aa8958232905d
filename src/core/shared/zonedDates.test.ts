import { changeLanguage } from "../i18n";
import { dateFormatter, formatInZone, localDay, localMoment } from "./zonedDates";

test("dates read as in the user's zone; an unknown zone counts as UTC, and midnight is 00:00", () => {
  const options = { day: "numeric", hour: "2-digit", minute: "2-digit" } as const;
  const midnight = Date.UTC(2026, 0, 2);
  expect(formatInZone(midnight, "Asia/Shanghai", "en", options)).toBe("2, 08:00");
  expect(formatInZone(BigInt(midnight), "Mars/Olympus", "en", options)).toBe("2, 00:00");
  expect(formatInZone(0, "UTC", "en", options)).toBe("");
});

test.each([
  ["zh-CN", "2026年1月5日", "2026年1月5日 09:07"],
  ["en", "Jan 5, 2026", "Jan 5, 2026, 09:07"],
] as const)("dates are in %s also on a Thai phone, which knows no dates for zh-CN", async (language, day, moment) => {
  class Phone extends Intl.DateTimeFormat {
    constructor(locale?: string, options?: Intl.DateTimeFormatOptions) {
      super(!locale || locale === "zh-CN" ? "th" : locale, options);
    }
  }
  const { DateTimeFormat } = Intl;
  Object.assign(Intl, { DateTimeFormat: Phone });
  await changeLanguage(language);
  const time = new Date(2026, 0, 5, 9, 7).getTime();
  expect([localDay(time), localMoment(BigInt(time))]).toEqual([day, moment]);
  expect(dateFormatter(language, { day: "numeric" })).toBe(dateFormatter(language, { day: "numeric" }));
  Object.assign(Intl, { DateTimeFormat });
});
