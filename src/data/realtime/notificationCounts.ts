import { create } from "zustand";
import { compareIds } from "@/core/shared/ids";

export interface NotificationCountsSnapshot {
  revision: string;
  counts: Record<string, number>;
}

type CountsRequest =
  | { type: "notification_counts"; mode: "request_snapshot" }
  | { type: "notification_counts"; mode: "clear"; key: string };

interface NotificationCounts extends NotificationCountsSnapshot {
  /** Sends on the current socket; there only while that socket is open. */
  send: ((content: CountsRequest) => void) | null;
  apply(snapshot: NotificationCountsSnapshot): void;
  reset(): void;
}

const nothing = { revision: "0", counts: {}, send: null };

/** What the user hasn't seen yet. The server counts; the app shows the counts and reports what was looked at. */
export const useNotificationCounts = create<NotificationCounts>()((set, get) => ({
  ...nothing,
  apply({ revision, counts }) {
    if (compareIds(revision, get().revision) >= 0) set({ revision, counts });
  },
  reset: () => set(nothing),
}));

export function clearNotificationCount(key: string): void {
  const { counts, send } = useNotificationCounts.getState();
  if (counts[key]) send?.({ type: "notification_counts", mode: "clear", key });
}
