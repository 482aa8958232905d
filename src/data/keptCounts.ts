import { isRecord, parseRecord, type JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { useNotificationCounts } from "@/data/realtime/notificationCounts";

/** Stored in the account's database, so that it is deleted together with the account's other data. */
const KEY = "notification_counts";

let isKeeping = false;

/** Stores the unseen counts for the next start, which may come without a connection. */
async function keepCounts(): Promise<void> {
  if (isKeeping) return;
  isKeeping = true;
  let kept: unknown;
  while (kept !== useNotificationCounts.getState().counts) {
    await companionDatabase
      .write(async (writer) => {
        const { counts, seen } = useNotificationCounts.getState();
        kept = counts;
        await writer.setLocalValue(KEY, JSON.stringify({ counts, seen }));
      })
      .catch(() => (kept = useNotificationCounts.getState().counts));
  }
  isKeeping = false;
}

const numbersOf = (value: unknown): Record<string, number> =>
  isRecord(value) ? Object.fromEntries(Object.entries(value as JsonRecord).filter(isNumber)) : {};
const isNumber = (entry: [string, unknown]): entry is [string, number] => typeof entry[1] === "number";

/** Shows the stored counts until the server sends new ones. */
export async function recallCounts(): Promise<void> {
  const text = await companionDatabase.getLocalValue(KEY).catch(() => undefined);
  const { counts, seen } = (text && parseRecord(text)) || {};
  if (useNotificationCounts.getState().revision === "0") {
    useNotificationCounts.setState({ counts: numbersOf(counts), seen: numbersOf(seen) });
  }
}

/** Stores the counts after every change, while a user is signed in. */
export const followCounts = (): (() => void) =>
  useNotificationCounts.subscribe(({ counts }, before) => {
    if (counts !== before.counts) void keepCounts();
  });
