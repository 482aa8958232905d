import type { AppLanguage } from "@/core/i18n";
import { formatInZone } from "@/core/shared/zonedDates";
import { useAppStore } from "@/session/store";

const clock = { hour: "2-digit", minute: "2-digit" } as const;

function letterTime(parts: Intl.DateTimeFormatOptions) {
  return (occurredAt: bigint | number, timeZone: string, locale: AppLanguage): string =>
    Number(occurredAt) > 0 ? formatInZone(occurredAt, timeZone, locale, { ...parts, ...clock }) : "";
}

/** For rows; empty when the time is unknown. */
export const formatMailboxTime = letterTime({ month: "numeric", day: "numeric" });

/** For the letter itself. */
export const formatMailboxDetailTime = letterTime({ year: "numeric", month: "long", day: "numeric" });

export const useLetterTimeZone = () => useAppStore(({ me }) => me?.timeZone || "Asia/Shanghai");
