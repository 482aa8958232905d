import { requireSession } from "@/core/sessionGuard";
import { companionDatabase, type DatabaseWriter } from "@/data/database";
import { syncCollectionStates } from "@/data/database/schema";
import type { SyncRun } from "./queue";

const APPLIED_REVISION = "companion_sync_applied_revision_v5";

/** A revision as the wire, the database or a caller gives it. */
export type RevisionValue = number | bigint | string | null | undefined;

export function normalizeRevision(value: unknown): number {
  const revision = Number(value ?? 0);
  return Number.isFinite(revision) && revision > 0 ? Math.floor(revision) : 0;
}

/** The server's revision that the local database has reached. */
export async function getAppliedRevision(): Promise<number> {
  const [stored, states] = await Promise.all([
    companionDatabase.getLocalValue(APPLIED_REVISION),
    companionDatabase.db.select().from(syncCollectionStates),
  ]);
  return Math.max(normalizeRevision(stored), ...states.map(({ revision }) => revision));
}

/** Belongs in the write block of the rows that the revision brings, so that neither is stored without the other. */
export function setAppliedRevision(writer: DatabaseWriter, revision: number): Promise<void> {
  return writer.setLocalValue(APPLIED_REVISION, String(normalizeRevision(revision)));
}

/** Makes the next pull start from nothing. */
export function resetAppliedRevision(run: SyncRun): Promise<void> {
  return companionDatabase.write(async (writer) => {
    requireSession(run.session);
    const states = await writer.db.select({ id: syncCollectionStates.id }).from(syncCollectionStates);
    await writer.applyChanges({ sync_collection_states: { deleted: states.map(({ id }) => id) } });
    await setAppliedRevision(writer, 0);
  });
}

/** Pulls until the target is reached or a pull brings nothing new; returns the revision reached. */
export async function pullUntilRevision(
  startRevision: number,
  targetRevision: number,
  pull: () => Promise<number>,
  report?: (revision: number) => void,
): Promise<number> {
  let reached = startRevision;
  while (reached < targetRevision) {
    const previous = reached;
    reached = await pull();
    report?.(reached);
    if (reached <= previous) break;
  }
  return reached;
}
