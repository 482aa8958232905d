import { create } from "zustand";

/** Shown while the app catches up over more than one pull. */
export const useCompanionSyncProgressStore = create(() => ({
  visible: false,
  startRevision: 0,
  currentRevision: 0,
  targetRevision: 0,
}));

/** How much of the way is done, from 0 to 1. */
export function companionSyncProgressRatio(start: number, current: number, target: number): number {
  if (target <= start) return 0;
  return Math.min(1, Math.max(0, (current - start) / (target - start)));
}
