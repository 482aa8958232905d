import type { PullSyncResponse, SyncCollectionChanges } from "@/core/rpc/gen/companion/v1/companion_pb";
import { isRecord, type JsonRecord } from "@/core/shared/json";
import type { CollectionChanges } from "@/data/database";
import type { TableName } from "@/data/database/schema";
import { companionSyncDiagnostics } from "./diagnostics";
import { normalizeRevision } from "./revision";

/** The collections that the server sends as changes, and the table of each. */
export const syncTables = {
  users: "users",
  beings: "beings",
  chats: "chats",
  messages: "messages",
  phoneModeMessages: "phone_mode_messages",
  phoneStickers: "phone_stickers",
  beingStickers: "being_stickers",
  uiSkins: "ui_skins",
  uiSkinSelection: "ui_skin_selection",
} as const satisfies Record<string, TableName>;

type SyncCollection = keyof typeof syncTables;
export type SyncTable = (typeof syncTables)[SyncCollection];
export const syncCollections = Object.keys(syncTables) as SyncCollection[];

/** Every record of one table, in place of its changes. */
export interface CollectionSnapshot {
  collection: string;
  records: JsonRecord[];
}

/** One batch of server changes, whichever way it came. */
export interface CompanionSyncPayload extends Record<SyncCollection, CollectionChanges> {
  fromRevision: number;
  revision: number;
  snapshots: CollectionSnapshot[];
}

export function payloadFromRPC(response: PullSyncResponse, fromRevision: number): CompanionSyncPayload {
  return {
    ...eachCollection((name) => collectionFromProto(syncTables[name], response[name])),
    snapshots: response.snapshots.map(({ collection, recordsJson }) => ({
      collection,
      records: companionSyncDiagnostics.parseProtoJSONItems(recordsJson, collection, "snapshot").filter(isStorable),
    })),
    fromRevision,
    revision: normalizeRevision(response.timestamp),
  };
}

/** The content of a `sync_changes` message, which names its collections like the tables. */
export function payloadFromRealtime(changes: JsonRecord): CompanionSyncPayload {
  return {
    ...eachCollection((name) => normalizeCollectionChanges(changes[syncTables[name]])),
    snapshots: [],
    fromRevision: normalizeRevision(changes.from_revision),
    revision: normalizeRevision(changes.revision),
  };
}

/** The records that the payload creates or updates: both are written alike. */
export function incoming(changes: CollectionChanges): JsonRecord[] {
  return [...changes.created, ...changes.updated];
}

export function localChanges(payload: CompanionSyncPayload): Record<SyncTable, CollectionChanges> {
  const changes = syncCollections.map((name): [SyncTable, CollectionChanges] => {
    const { deleted } = payload[name];
    return [syncTables[name], { created: [], updated: incoming(payload[name]), deleted }];
  });
  return Object.fromEntries(changes) as Record<SyncTable, CollectionChanges>;
}

/** A record's value as text; absent is "". */
export function fieldText(record: JsonRecord, name: string): string {
  return String(record[name] ?? "");
}

function collectionFromProto(table: SyncTable, changes: SyncCollectionChanges | undefined): CollectionChanges {
  const { parseProtoJSONItems } = companionSyncDiagnostics;
  return normalizeCollectionChanges({
    created: parseProtoJSONItems(changes?.createdJson ?? [], table, "created"),
    updated: parseProtoJSONItems(changes?.updatedJson ?? [], table, "updated"),
    deleted: changes?.deletedIds,
  });
}

function normalizeCollectionChanges(value: unknown): CollectionChanges {
  const { created, updated, deleted } = isRecord(value) ? value : {};
  return {
    created: listOf(created).filter(isStorable),
    updated: listOf(updated).filter(isStorable),
    deleted: listOf(deleted).map(String),
  };
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

/** Without an id there is no row to write; one such record must not hold up the rest. */
function isStorable(record: unknown): record is JsonRecord {
  return isRecord(record) && fieldText(record, "id") !== "";
}

function eachCollection(build: (name: SyncCollection) => CollectionChanges): Record<SyncCollection, CollectionChanges> {
  return Object.fromEntries(syncCollections.map((name) => [name, build(name)])) as Record<
    SyncCollection,
    CollectionChanges
  >;
}
