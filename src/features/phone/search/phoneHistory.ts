import { and, asc, desc, eq, gte, inArray, lt, or } from "drizzle-orm";
import { orderPhoneMessages } from "@/conversation/phone/phoneMessageOrder";
import type { HistorySearchBatch, HistorySearchRecord } from "@/conversation/search";
import { companionDatabase } from "@/data/database";
import { phoneModeMessages } from "@/data/database/schema";
import { projectPhoneModeMessage, type PhoneModeMessage } from "@/data/projections/phoneMessage";

export type PhoneHistoryRecord = HistorySearchRecord & { role: "user" | "assistant"; createdAt: number };

const BATCH = 200;
const { id, beingId, kind, role, createdAt } = phoneModeMessages;

/** Gives what was written on the phone batch by batch, the newest first. */
export function phoneHistoryBatches(beingIds: string[], range?: { start: number; end: number }) {
  let last: { id: string; createdAt: number } | undefined;
  return async (): Promise<HistorySearchBatch<PhoneHistoryRecord>> => {
    const rows = await companionDatabase.db
      .select()
      .from(phoneModeMessages)
      .where(
        and(
          inArray(beingId, beingIds),
          inArray(kind, ["text_message", ""]),
          inArray(role, ["user", "assistant"]),
          range && and(gte(createdAt, range.start), lt(createdAt, range.end)),
          // Of messages with one time, a batch may end between any two.
          last && or(lt(createdAt, last.createdAt), and(eq(createdAt, last.createdAt), lt(id, last.id))),
        ),
      )
      .orderBy(desc(createdAt), desc(id))
      .limit(BATCH);
    last = rows.at(-1);
    return { records: rows.flatMap(projectPhoneModeMessage).flatMap(asRecord), done: rows.length < BATCH };
  };
}

function asRecord(message: PhoneModeMessage): PhoneHistoryRecord[] {
  const { id, being_id, text, role, created_at, withdrawn } = message;
  return role === "system" || withdrawn ? [] : [{ id, beingId: being_id, text, role, createdAt: created_at }];
}

/** All that the user and a being have written to each other, oldest first. */
export async function readPhoneHistory(being: string): Promise<PhoneModeMessage[]> {
  const rows = await companionDatabase.db
    .select()
    .from(phoneModeMessages)
    .where(eq(beingId, being))
    .orderBy(asc(createdAt), asc(id));
  return orderPhoneMessages(rows.flatMap(projectPhoneModeMessage).filter((message) => message.role !== "system"));
}
