/*
 * Checks the zone search in two languages and the rounding of the cooldown text, with the real
 * translations and the real zone list.
 */
import { changeLanguage } from "@/core/i18n";
import { cooldownText, findTimeZones, TIME_ZONE_OPTIONS } from "./timeZoneOptions";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

beforeAll(() => changeLanguage("en"));

test("a zone is found by its id and by its name in the user's language", async () => {
  for (const text of ["america/new_y", " new york "]) expect(findTimeZones(text)).toEqual(["America/New_York"]);
  expect(findTimeZones("  ")).toBe(TIME_ZONE_OPTIONS);
  expect(findTimeZones("atlantis")).toEqual([]);
  expect(TIME_ZONE_OPTIONS.filter((zone) => zone === "UTC")).toHaveLength(1);
  await changeLanguage("zh-CN");
  expect(findTimeZones("纽约")).toEqual(["America/New_York"]);
  await changeLanguage("en");
});

test.each([
  [0, ""],
  [MINUTE / 2, "You can change it again in 1 minute."],
  [HOUR, "You can change it again in 1 hour."],
  [25 * HOUR, "You can change it again in 2 days."],
])("a cooldown of %i ms reads %j", (remaining, text) => expect(cooldownText(remaining)).toBe(text));
