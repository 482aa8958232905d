/*
 * Keeps two things per account, the unseen counts by key and the notifications that the device
 * hasn't acknowledged, and tells the device when a count is set or a notification is added. Count
 * changes all pass through `countUnseen`, which raises the revision and sends a whole snapshot
 * rather than the difference. At a connection, the greeting hands over both, so a device that
 * missed messages catches up.
 */
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, type Feature } from "../feature";

interface Notification {
  notification_id: string;
  title: string;
  body: string;
}

const unseen = keptWith((_account: Account) => ({ revision: 1, counts: {} as Record<string, number> }));
const waiting = keptWith((_account: Account) => new Map<string, Notification>());

const snapshotOf = (account: Account) => {
  const { revision, counts } = unseen(account);
  return { revision: String(revision), counts };
};

/** Counts what the person hasn't seen under a key: "being:<id>", "friend_requests" or "social:<conversation id>". */
export function countUnseen(server: Companion, account: Account, key: string, count: number): void {
  const held = unseen(account);
  held.revision += 1;
  // A new object replaces the old one, so that a snapshot handed out earlier keeps its own counts.
  held.counts = { ...held.counts, [key]: count };
  server.tell(account, { type: "notification_counts", snapshot: snapshotOf(account) });
}

export const countOneMore = (server: Companion, account: Account, key: string) =>
  countUnseen(server, account, key, (unseen(account).counts[key] ?? 0) + 1);

/** Lowers a count to `most` when something was settled without being looked at. */
export function countAtMost(server: Companion, account: Account, key: string, most: number): void {
  // With `most` at 2, a count of 5 becomes 2, while a count of 1 stays and nothing is sent.
  if ((unseen(account).counts[key] ?? 0) > most) countUnseen(server, account, key, most);
}

/** Sends a notification now, and again at every connection until the device has acknowledged it. */
export function notify(server: Companion, account: Account, title: string, body: string): void {
  const notification = { notification_id: server.newId(), title, body };
  waiting(account).set(notification.notification_id, notification);
  server.tell(account, { type: "notification", notification });
}

export const notifications: Feature = {
  greeting: ({ account }) => ({
    notification_counts: snapshotOf(account),
    pending_notifications: [...waiting(account).values()],
  }),
  messages: {
    notification_counts({ mode, key }, { server, account }, answer) {
      // Clearing needs no `answer`, because `countUnseen` already tells the account the new
      // snapshot.
      if (mode === "clear") countUnseen(server, account, String(key), 0);
      else answer({ type: "notification_counts", snapshot: snapshotOf(account) });
    },
  },
  calls: {
    acknowledgeNotifications({ notificationIds }, { account }) {
      for (const id of notificationIds) waiting(account).delete(id);
      return {};
    },
  },
};
