import type { AccountGrowth, GrowthRoute, GrowthSettings } from "@/core/rpc/gen/companion/v1/companion_pb";
import { systemClock } from "@/platform/clock";

type Growth = AccountGrowth | null;

/** The thresholds that hold for the account: those it is enrolled in, else the current ones. */
export function getGrowthRoute(settings: GrowthSettings | undefined, state: Growth): GrowthRoute | undefined {
  const version = state?.enrolled ? state.versionId : settings?.currentVersionId;
  return version ? settings?.routes.find(({ versionId }) => versionId === version) : undefined;
}

const DAY_MS = 86_400_000;
/** Chat days begin at midnight in UTC+8, wherever the user is. */
const CHAT_DAY_OFFSET_MS = 28_800_000;

export const chatDayOf = (time: number) => new Date(time + CHAT_DAY_OFFSET_MS).toISOString().slice(0, 10);

export function getYesterdayGrowthXp(state: Growth, now = systemClock.now()): number {
  if (!state?.enrolled) return 0;
  const yesterday = chatDayOf(now - DAY_MS);
  const days = state.chatDays.filter(({ date }) => date === yesterday);
  return Number(days.reduce((sum, { baseXp, returnXp }) => sum + baseXp + returnXp, 0n));
}

/** How far the account has come within its level; undefined where the route doesn't say. */
export function levelProgress(
  { level, totalXp }: Pick<AccountGrowth, "level" | "totalXp">,
  route: GrowthRoute | undefined,
): { percent: number; isAtCap: boolean } | undefined {
  const thresholds = route?.thresholds ?? [];
  if (thresholds.length === 0 || level <= 0) return undefined;
  if (level >= thresholds.length) return { percent: 100, isAtCap: true };
  const [lower, upper] = [Number(thresholds[level - 1]), Number(thresholds[level])];
  if (!(upper > lower)) return undefined;
  const percent = ((Number(totalXp) - lower) / (upper - lower)) * 100;
  return { percent: Math.min(100, Math.max(0, percent)), isAtCap: false };
}
