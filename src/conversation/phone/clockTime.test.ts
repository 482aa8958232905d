import { device } from "@/platform/device";
import { clockFormat } from "./clockTime";

afterEach(() => jest.restoreAllMocks());

test.each([
  ["en-US", "12:05 AM", "09:05 PM"],
  ["en-GB", "00:05", "21:05"],
  ["zh-CN", "00:05", "21:05"],
])("%s has its own clock", (locale, midnight, evening) => {
  const clock = clockFormat(locale, "UTC");
  const at = (hour: number) => clock(Date.UTC(2026, 5, 1, hour, 5)).replace(/\s/, " ");
  expect([at(0), at(21)]).toEqual([midnight, evening]);
});

test("the clock follows the device's own setting, and the zone of the user", () => {
  jest.spyOn(device, "uses24HourClock").mockReturnValue(true);
  const times = ["Europe/London", "Asia/Tokyo", ""].map((zone) =>
    clockFormat("en-US", zone)(Date.UTC(2026, 5, 1, 13, 5)),
  );
  expect(times).toEqual(["14:05", "22:05", "13:05"]);
});
