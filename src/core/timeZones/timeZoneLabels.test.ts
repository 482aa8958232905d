/*
 * Checks the texts of featured zones in two languages and the fallbacks for zones outside the
 * table.
 */
import { changeLanguage } from "../i18n";
import { featuredTimeZoneLabel } from "./timeZoneLabels";

test.each([
  ["en", "Asia/Shanghai", ["Beijing Time", "UTC+8", "Beijing, Shanghai"]],
  ["en", "Asia/Kuala_Lumpur", ["Asia/Kuala Lumpur", "UTC+8", "Kuala Lumpur"]],
  ["en", "UTC", ["UTC", "UTC", ""]],
  ["zh-CN", "America/New_York", ["纽约", "UTC-5", "纽约、华盛顿"]],
  ["zh-CN", "Mars/Olympus_Mons", ["Mars/Olympus Mons", "Mars/Olympus_Mons", ""]],
] as const)("in %s, %s reads %j", async (language, timeZone, texts) => {
  // The label and the description follow the current language, so it must be set before the call.
  await changeLanguage(language);
  const { label, offset, description } = featuredTimeZoneLabel(timeZone);
  expect([label, offset, description]).toEqual(texts);
});
