import { systemClock } from "@/platform/clock";

/** One record of how long an image took on its way from the picker to the message. */
export function logImagePerf(stage: string, details: Record<string, unknown>): void {
  console.info("[OstrelImagePerf]", { stage, ...details });
}

export function startTimer(): () => number {
  const start = systemClock.now();
  return () => Math.round(systemClock.now() - start);
}
