import type { PullSyncResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { JsonRecord } from "@/core/shared/json";
import type { CollectionChanges } from "@/data/database";

const TAG = "[companion sync]";
const countedCollections = ["users", "beings", "chats", "messages"] as const;
type Counted = (typeof countedCollections)[number];

interface CountedPayload extends Record<Counted, CollectionChanges> {
  fromRevision: number;
  revision: number;
}

/** The log lines of sync: ids, counts and durations. */
export const companionSyncDiagnostics = {
  info(event: string, details: object = {}): void {
    console.info(`${TAG} ${event}`, details);
  },

  error(event: string, error: unknown, details: object = {}): void {
    console.error(`${TAG} ${event} failed`, { ...details, error: errorDetails(error) });
  },

  errorDetails,

  /** Counts for the log, of payloads that follow one another. */
  payloadStats(payloads: CountedPayload[]) {
    const { fromRevision = 0 } = payloads[0] ?? {};
    const { revision = 0 } = payloads.at(-1) ?? {};
    const all = (name: Counted, list: keyof CollectionChanges) =>
      payloads.flatMap<unknown>((payload) => payload[name][list]);
    const counted = statistics((name) => ({
      created: all(name, "created"),
      updated: all(name, "updated"),
      deleted: all(name, "deleted"),
    }));
    return { fromRevision, revision, ...counted };
  },

  responseStats(response: PullSyncResponse) {
    const counted = statistics((name) => ({
      created: response[name]?.createdJson,
      updated: response[name]?.updatedJson,
      deleted: response[name]?.deletedIds,
    }));
    return { revision: Number(response.timestamp), ...counted };
  },

  /** Parses the records of one collection; a damaged one fails the pull, since skipping it would lose data. */
  parseProtoJSONItems(texts: readonly string[], collection: string, action: string): unknown[] {
    return texts.map((text, index) => {
      try {
        return JSON.parse(text) as unknown;
      } catch (error) {
        // Never logs the text: it is private, and support may ask for the log.
        companionSyncDiagnostics.error("parse proto json", error, { collection, action, index, length: text.length });
        throw error;
      }
    });
  },
};

function errorDetails(error: unknown): JsonRecord {
  if (!(error instanceof Error)) return { type: typeof error, value: error, string: String(error) };
  const { name, message, cause } = error;
  const { code, rawMessage } = error as { code?: unknown; rawMessage?: unknown };
  return { name, message, code, rawMessage, cause, string: String(error) };
}

type Lists = { [Key in keyof CollectionChanges]: unknown };

function statistics(listsOf: (name: Counted) => Lists) {
  const collections = countedCollections.map((name) => {
    const { created, updated, deleted } = listsOf(name);
    const counts = { created: lengthOf(created), updated: lengthOf(updated), deleted: lengthOf(deleted) };
    return [name, { ...counts, total: counts.created + counts.updated + counts.deleted }] as const;
  });
  return {
    collections: Object.fromEntries(collections),
    total: collections.reduce((sum, [, { total }]) => sum + total, 0),
  };
}

function lengthOf(list: unknown): number {
  return Array.isArray(list) ? list.length : 0;
}
