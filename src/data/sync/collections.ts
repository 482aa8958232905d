import { companionDatabase, type ChangeSet, type DatabaseWriter } from "@/data/database";
import { companionDBSchema, syncCollectionStates } from "@/data/database/schema";
import type { CollectionSnapshot } from "./payload";

/**
 * Tables that the server first sends whole, and the id under which `sync_collection_states` records that it did.
 * A new id makes every device ask for the table once more: skins were sent again when they got their environments.
 */
const snapshotStates = {
  ui_skins: "ui_skins:requested-environments",
  ui_skin_selection: "ui_skin_selection",
} as const;

type SnapshotCollection = keyof typeof snapshotStates;
const initialSyncCollections = Object.keys(snapshotStates) as SnapshotCollection[];

export async function missingSyncCollections(): Promise<SnapshotCollection[]> {
  const states = await companionDatabase.db.select({ id: syncCollectionStates.id }).from(syncCollectionStates);
  const initialised = new Set(states.map(({ id }) => id));
  return initialSyncCollections.filter((collection) => !initialised.has(snapshotStates[collection]));
}

/** Puts each snapshot in the place of its table's changes: rows that it doesn't hold are deleted. */
export async function mergeCollectionSnapshots(
  writer: DatabaseWriter,
  changes: ChangeSet,
  snapshots: CollectionSnapshot[],
  revision: number,
): Promise<void> {
  const states = [];
  for (const { collection, records } of snapshots) {
    if (!isSnapshotCollection(collection)) throw new Error(`sync_unknown_collection:${collection}`);
    const table = companionDBSchema.tables[collection];
    const stored = await writer.db.select({ id: table.id }).from(table);
    const kept = new Set(records.map(({ id }) => String(id)));
    changes[collection] = { updated: records, deleted: stored.map(({ id }) => id).filter((id) => !kept.has(id)) };
    states.push({ id: snapshotStates[collection], revision });
  }
  if (states.length > 0) changes.sync_collection_states = { updated: states };
}

function isSnapshotCollection(collection: string): collection is SnapshotCollection {
  return Object.hasOwn(snapshotStates, collection);
}
