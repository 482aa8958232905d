import { clockFormat } from "./clockTime";

test.each([
  ["en-US", "12:05 AM", "09:05 PM"],
  ["en-GB", "00:05", "21:05"],
  ["zh-CN", "00:05", "21:05"],
])("%s has its own clock", (locale, midnight, evening) => {
  const clock = clockFormat(locale);
  const at = (hour: number) => clock(new Date(2026, 5, 1, hour, 5).getTime()).replace(/\s/, " ");
  expect([at(0), at(21)]).toEqual([midnight, evening]);
});
