import { useEffect } from "react";
import { create } from "zustand";
import { parseRecord } from "@/core/shared/json";
import { useCountdown } from "@/core/shared/useCountdown";
import { systemClock } from "@/platform/clock";
import { secureStorage } from "@/platform/secureStorage";

const STORAGE_KEY = "ostrel_code_times";
/**
 * Limits the wait when the device's clock is slow: the server's time would then seem far away. A user who asks for a
 * code too early gets an error from the server.
 */
const LONGEST_WAIT_MS = 60_000;

/** For each address, when it may be sent its next code. Kept across restarts, because the server remembers it, too. */
const useCodeTimes = create<Record<string, number>>()(() => ({}));

function stillOpen(times: Record<string, unknown>): Record<string, number> {
  const now = systemClock.now();
  const open = Object.entries(times).filter(([, time]) => Number(time) > now);
  return Object.fromEntries(open.map(([address, time]) => [address, Math.min(Number(time), now + LONGEST_WAIT_MS)]));
}

async function restore(): Promise<void> {
  const stored = parseRecord(await secureStorage.get(STORAGE_KEY).catch(() => null)) ?? {};
  useCodeTimes.setState((known) => stillOpen({ ...stored, ...known }), true);
}

/** Stores when the address may be sent its next code. `nextAt` is `null` when no code was sent. */
export function noteNextCode(address: string, nextAt: number | null): void {
  if (nextAt === null) return;
  useCodeTimes.setState((known) => stillOpen({ ...known, [address]: nextAt }), true);
  void secureStorage.set(STORAGE_KEY, JSON.stringify(useCodeTimes.getState())).catch(() => undefined);
}

/** The seconds until this address can be sent another code. */
export function useNextCode(address: string): number {
  useEffect(() => void restore(), []);
  return useCountdown(useCodeTimes((times) => times[address] ?? 0));
}
