import { formatInZone } from "./zonedDates";

test("dates read as in the user's zone; an unknown zone counts as UTC, and midnight is 00:00", () => {
  const options = { day: "numeric", hour: "2-digit", minute: "2-digit" } as const;
  const midnight = Date.UTC(2026, 0, 2);
  expect(formatInZone(midnight, "Asia/Shanghai", "en", options)).toBe("2, 08:00");
  expect(formatInZone(BigInt(midnight), "Mars/Olympus", "en", options)).toBe("2, 00:00");
  expect(formatInZone(0, "UTC", "en", options)).toBe("");
});
