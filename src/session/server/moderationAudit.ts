import { Code, ConnectError } from "@connectrpc/connect";
import { getCompanionClient } from "@/core/rpc/client";
import type { ModerationResult } from "@/core/rpc/contentRules";
import { useClientSettings } from "@/core/settings/clientSettings";
import { createSerialQueue } from "@/core/shared/async";
import { isRecord, parseJson } from "@/core/shared/json";
import { systemClock } from "@/platform/clock";
import { randomUUID } from "@/platform/crypto";
import { keyValue } from "@/platform/keyValue";
import { session } from "../state";

/** One blocked text, without the text: which rules it hit, and when. */
interface ModerationAuditRecord {
  eventId: string;
  revision: string;
  /** Milliseconds since the epoch. */
  occurredAt: number;
  categories: string[];
  ruleIds: string[];
}

const REPORT_DEADLINE_MS = 10_000;
const keyOf = (userId: string) => `ostrel_moderation_audit_v1:${userId}`;

const enqueueAccess = createSerialQueue();
const enqueueUpload = createSerialQueue();

/** Queues the record of a text that the rules blocked, and sends what is queued. Never fails. */
export function reportPreflightRejection(result: ModerationResult, revision: string, generation: number): void {
  const { userId, accessToken } = session();
  if (useClientSettings.getState().generation !== generation || !userId || !accessToken) return;
  const record: ModerationAuditRecord = {
    eventId: randomUUID(),
    revision,
    occurredAt: systemClock.now(),
    categories: [...result.categories],
    ruleIds: [...result.ruleIds],
  };
  changeQueue(userId, (records) => [...records, record]).then(
    () => flushModerationReports(userId, accessToken),
    reportDeferred,
  );
}

/** Sends the user's queued records in their order, until one can't be sent. */
export async function flushModerationReports(userId: string | null, accessToken: string | null): Promise<void> {
  if (!userId || !accessToken) return;
  await enqueueUpload(userId, () => upload(userId, accessToken)).catch(reportDeferred);
}

function reportDeferred(failure: unknown): void {
  console.warn("[moderation_audit] metadata report deferred", failure);
}

async function upload(userId: string, accessToken: string): Promise<void> {
  const maySend = () =>
    session().userId === userId &&
    session().accessToken === accessToken &&
    useClientSettings.getState().values.contentModeration?.auditEnabled === true;
  if (!maySend()) return;
  const client = getCompanionClient({ accessToken });
  for (const record of await changeQueue(userId)) {
    if (!maySend()) return;
    const request = { ...record, source: "client_preflight", occurredAt: BigInt(record.occurredAt) };
    try {
      await client.reportContentModerationRejection(request, { timeoutMs: REPORT_DEADLINE_MS });
    } catch (failure) {
      // The server will never accept this record, so it must not hold up the others.
      if (ConnectError.from(failure).code !== Code.InvalidArgument) throw failure;
      console.warn("[moderation_audit] invalid metadata rejected");
    }
    await changeQueue(userId, (records) => records.filter(({ eventId }) => eventId !== record.eventId));
  }
}

type Change = (records: ModerationAuditRecord[]) => ModerationAuditRecord[];

function changeQueue(userId: string, change?: Change): Promise<ModerationAuditRecord[]> {
  return enqueueAccess(userId, async () => {
    const key = keyOf(userId);
    const records = await readQueue(key);
    if (!change) return records;
    const changed = change(records);
    if (changed.length > 0) await keyValue.set(key, JSON.stringify(changed));
    else await keyValue.remove(key);
    return changed;
  });
}

async function readQueue(key: string): Promise<ModerationAuditRecord[]> {
  const text = await keyValue.get(key);
  if (!text) return [];
  const stored = parseJson(text);
  const records = Array.isArray(stored) ? stored.filter(isAuditRecord) : [];
  if (!Array.isArray(stored) || records.length < stored.length) {
    // One damaged record must not end the user's reports: the raw value is kept aside, the valid ones go on.
    await keyValue.set(`${key}:damaged`, text);
    await keyValue.set(key, JSON.stringify(records));
  }
  return records;
}

function isAuditRecord(value: unknown): value is ModerationAuditRecord {
  if (!isRecord(value)) return false;
  const { eventId, revision, occurredAt, categories, ruleIds } = value;
  return (
    typeof eventId === "string" &&
    typeof revision === "string" &&
    Number.isSafeInteger(occurredAt) &&
    isTextList(categories) &&
    isTextList(ruleIds)
  );
}

const isTextList = (value: unknown) => Array.isArray(value) && value.every((item) => typeof item === "string");
