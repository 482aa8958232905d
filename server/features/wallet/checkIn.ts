import { chatDayOf } from "@/ui/growth/progress";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Feature } from "../../feature";
import { settingsFor } from "../clientSettings";
import { moveResonance } from "./balance";

const REWARD = 20n;
const DAY_MS = 24 * 60 * 60 * 1000;

/** The times of an account's check-ins, by day. */
const checkInsOf = keptWith((_account: Account) => new Map<string, number>());

/** A day counts once, however often its user checks in. */
export function checkIn(server: Companion, account: Account, time = Date.now()): void {
  const checkIns = checkInsOf(account);
  const date = chatDayOf(time);
  if (checkIns.has(date)) return;
  checkIns.set(date, time);
  moveResonance(server, account, REWARD, { source: "DAILYCHECKINAWARD", time });
}

function statusOf(account: Account) {
  const checkIns = checkInsOf(account);
  const now = Date.now();
  const serverDate = chatDayOf(now);
  const [year = 0, month = 0] = serverDate.split("-").map(Number);
  const length = new Date(Date.UTC(year, month, 0)).getUTCDate();
  const days = Array.from({ length }, (_, place) => {
    const date = `${serverDate.slice(0, 8)}${String(place + 1).padStart(2, "0")}`;
    const time = checkIns.get(date);
    return {
      date,
      dayOfMonth: place + 1,
      checkedIn: time !== undefined,
      checkedInAt: BigInt(time ?? 0),
      awardedRewardAmount: time === undefined ? 0n : REWARD,
    };
  });
  const checkedInToday = checkIns.has(serverDate);
  // A streak lasts until its first missed day is over.
  const lastDay = checkedInToday ? serverDate : chatDayOf(now - DAY_MS);
  const untilThen = days.filter(({ date }) => date <= lastDay).toReversed();
  const missed = untilThen.findIndex((day) => !day.checkedIn);
  const latest = days.findLast((day) => day.checkedIn);
  const monthlyCheckInDays = days.filter((day) => day.checkedIn).length;
  return {
    year,
    month,
    firstWeekday: new Date(Date.UTC(year, month - 1, 1)).getUTCDay(),
    days,
    serverDate,
    checkedInToday,
    todayAwardedRewardAmount: checkedInToday ? REWARD : 0n,
    monthlyCheckInDays,
    monthlyStreakDays: missed === -1 ? untilThen.length : missed,
    monthlyRewardTotal: REWARD * BigInt(monthlyCheckInDays),
    hasLatestCheckIn: latest !== undefined,
    latestCheckInAt: latest?.checkedInAt ?? 0n,
    latestRewardAmount: latest?.awardedRewardAmount ?? 0n,
  };
}

export const dailyCheckIn: Feature = {
  calls: {
    getDailyCheckInStatus: (_, { account }) => ({ status: statusOf(account) }),
    dailyCheckIn(_, { server, account }) {
      if (!settingsFor(server, account).checkInRules?.configured) throw refusal("checkIn.unavailable");
      checkIn(server, account);
      return { status: statusOf(account) };
    },
  },
};
