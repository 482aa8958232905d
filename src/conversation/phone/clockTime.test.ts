import { device } from "@/platform/device";
import { clockFormat } from "./clockTime";

afterEach(() => jest.restoreAllMocks());

test.each([
  ["en-US", "12:05 AM", "09:05 PM"],
  ["en-GB", "00:05", "21:05"],
  ["zh-CN", "00:05", "21:05"],
])("%s has its own clock", (locale, midnight, evening) => {
  const clock = clockFormat(locale);
  const at = (hour: number) => clock(new Date(2026, 5, 1, hour, 5).getTime()).replace(/\s/, " ");
  expect([at(0), at(21)]).toEqual([midnight, evening]);
});

test("the clock follows the device's own setting, and the device into another zone", () => {
  const noon = Date.UTC(2026, 5, 1, 13, 5);
  jest.spyOn(device, "uses24HourClock").mockReturnValue(true);
  const zone = jest.spyOn(device, "timeZone");
  const times = ["Europe/London", "Asia/Tokyo"].map((place) => {
    zone.mockReturnValue(place);
    return clockFormat("en-US")(noon);
  });
  expect(times).toEqual(["14:05", "22:05"]);
});
