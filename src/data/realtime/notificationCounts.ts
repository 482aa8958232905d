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
  /** What the user looked at without a connection, with its count at that time. The server is told later. */
  seen: Record<string, number>;
  /** Sends on the current socket; there only while that socket is open. */
  send: ((content: CountsRequest) => void) | null;
  apply(snapshot: NotificationCountsSnapshot): void;
  /** Called when the connection has ended. The counts stay visible until the next connection brings new ones. */
  disconnect(): void;
  reset(): void;
}

const nothing = { revision: "0", counts: {}, seen: {}, send: null };

/** What the user hasn't seen yet. The server counts; the app shows the counts and reports what was looked at. */
export const useNotificationCounts = create<NotificationCounts>()((set, get) => ({
  ...nothing,
  apply({ revision, counts }) {
    if (compareIds(revision, get().revision) < 0) return;
    // If a count has changed since, there is something that the user hasn't seen.
    const seen = Object.fromEntries(Object.entries(get().seen).filter(([key, count]) => counts[key] === count));
    const unseen = Object.fromEntries(Object.entries(counts).filter(([key]) => !(key in seen)));
    set({ revision, counts: unseen, seen });
  },
  disconnect: () => set({ revision: "0", send: null }),
  reset: () => set(nothing),
}));

useNotificationCounts.subscribe(({ send, seen }, before) => {
  if (!send || send === before.send) return;
  useNotificationCounts.setState({ seen: {} });
  for (const key of Object.keys(seen)) send({ type: "notification_counts", mode: "clear", key });
});

export function clearNotificationCount(key: string): void {
  const { counts, seen, send } = useNotificationCounts.getState();
  const count = counts[key];
  if (!count) return;
  if (send) return send({ type: "notification_counts", mode: "clear", key });
  const { [key]: _, ...others } = counts;
  useNotificationCounts.setState({ counts: others, seen: { ...seen, [key]: count } });
}
