import { create } from "zustand";
import { requireSession } from "@/core/sessionGuard";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { companionDBSchema } from "@/data/database/schema";
import {
  incoming,
  localChanges,
  syncCollections,
  syncTables,
  type CompanionSyncPayload,
  type SyncTable,
} from "./payload";
import type { SyncRun } from "./queue";

/** How many of the newest chat messages, and of the newest phone messages, are stored before all others. */
export const firstFill = { newest: 2_000 };

/** Whether older messages are still being stored: until then, a search may miss some. */
export const useFirstFill = create(() => ({ isRunning: false }));

const messageTables = ["messages", "phone_mode_messages"] as const;

/**
 * Stores what the user sees first of a whole account, so that the user needn't wait for years of messages. The revision
 * is stored only with the rest, so a fill that was interrupted starts again. Returns false if this would save no time.
 */
export async function storeNewest(run: SyncRun, payload: CompanionSyncPayload): Promise<boolean> {
  const changes = localChanges(payload);
  for (const { collection, records } of payload.snapshots) {
    if (Object.hasOwn(changes, collection)) changes[collection as SyncTable].updated = records;
  }
  const isLong = messageTables.some((table) => changes[table].updated.length > firstFill.newest);
  if (!isLong || incoming(payload.users).length === 0) return false;
  await companionDatabase.write(async (writer) => {
    for (const name of Object.keys(changes) as SyncTable[]) {
      await writer.applyChanges({ [name]: { updated: newest(name, changes[name].updated) } });
    }
    requireSession(run.session);
  });
  return true;
}

/**
 * Also deletes rows that an interrupted fill has left and that the server no longer has, which only the whole account
 * can tell. The profile stays: without it, the app would treat the device as empty.
 */
export async function deleteLeftOver(wholeAccount: CompanionSyncPayload[]): Promise<void> {
  for (const name of syncCollections.filter((collection) => collection !== "users")) {
    const table = companionDBSchema.tables[syncTables[name]];
    const known = new Set(wholeAccount.flatMap((payload) => incoming(payload[name])).map(({ id }) => String(id)));
    const stored = await companionDatabase.db.select({ id: table.id }).from(table);
    const [first] = wholeAccount;
    first![name].deleted.push(...stored.map(({ id }) => id).filter((id) => !known.has(id)));
  }
}

/** Only the newest records of the tables with messages, and all records of any other. */
function newest(table: SyncTable, records: JsonRecord[]): JsonRecord[] {
  if (!messageTables.some((name) => name === table)) return records;
  const times = Float64Array.from(records, ({ created_at }) => Number(created_at) || 0).sort();
  const since = times.at(-firstFill.newest) ?? 0;
  return records.filter(({ created_at }) => (Number(created_at) || 0) >= since).slice(-firstFill.newest);
}
