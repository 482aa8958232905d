import { useEffect } from "react";
import { create } from "zustand";
import { parseRecord } from "@/core/shared/json";
import { useCountdown } from "@/core/shared/useCountdown";
import { systemClock } from "@/platform/clock";
import { secureStorage } from "@/platform/secureStorage";

const STORAGE_KEY = "ostrel_code_times";

/** When each address may be sent its next code, also after a restart: the server remembers as well. */
const useCodeTimes = create<Record<string, number>>()(() => ({}));

async function restore(): Promise<void> {
  const stored = parseRecord(await secureStorage.get(STORAGE_KEY).catch(() => null)) ?? {};
  const isOpen = (entry: [string, unknown]): entry is [string, number] => Number(entry[1]) > systemClock.now();
  useCodeTimes.setState((known) => ({ ...Object.fromEntries(Object.entries(stored).filter(isOpen)), ...known }));
}

/** `null` when no code was sent. */
export function noteNextCode(address: string, nextAt: number | null): void {
  if (nextAt === null) return;
  useCodeTimes.setState({ [address]: nextAt });
  const open = Object.entries(useCodeTimes.getState()).filter(([, time]) => time > systemClock.now());
  void secureStorage.set(STORAGE_KEY, JSON.stringify(Object.fromEntries(open))).catch(() => undefined);
}

/** The seconds until this address can be sent another code. */
export function useNextCode(address: string): number {
  useEffect(() => void restore(), []);
  return useCountdown(useCodeTimes((times) => times[address] ?? 0));
}
