import { and, asc, desc, eq, gt, gte, inArray, lt, lte, or, sql, type SQL } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { phoneModeMessages, type PhoneModeMessageModel } from "@/data/database/schema";
import { readMany } from "./readMany";

const { id, beingId, kind, role, text, createdAt, payloadJSON } = phoneModeMessages;

/**
 * Whether the message of this request is on the device. A recording's or picture's id is also the id of its request.
 */
export async function isPhoneMessageStored(being: string, requestId: string): Promise<boolean> {
  const clientId = sql`case when json_valid(${payloadJSON}) then json_extract(${payloadJSON}, '$.client_message_id') end`;
  const isIt = or(eq(id, `phone-image:${requestId}`), sql`${clientId} = ${requestId}`);
  const isOwn = and(eq(beingId, being), eq(role, "user"));
  return (await companionDatabase.db.$count(phoneModeMessages, and(isOwn, isIt))) > 0;
}

/**
 * The messages with these beings that contain the exact keyword, newest first, optionally from a start time on. The
 * database does the search: passing every text to the app would take far longer.
 */
export function phoneTexts(beingIds: string[], keyword: string, start?: number) {
  // With several beings, messages are read in order of time. SQLite would rather use the index by being, and sort all
  // messages for each batch: the plus sign keeps it from that.
  const isAmong = beingIds.length === 1 ? eq(beingId, beingIds[0]!) : inArray(sql`+${beingId}`, beingIds);
  const isSearched = and(
    isAmong,
    inArray(sql`+${kind}`, ["text_message", ""]),
    inArray(role, ["user", "assistant"]),
    start === undefined ? undefined : gte(createdAt, start),
    keyword ? sql`instr(${text}, ${keyword}) > 0` : undefined,
  );
  function read(when: SQL, limit = -1): Promise<PhoneModeMessageModel[]> {
    const found = companionDatabase.db.select().from(phoneModeMessages).where(and(isSearched, when));
    // By time alone: that is the order of the index, so that the database needn't sort anything.
    return readMany(found.orderBy(desc(createdAt)).limit(limit));
  }
  return {
    before: (time: number, limit: number) => read(lt(createdAt, time), limit),
    at: (time: number) => read(eq(createdAt, time)),
  };
}

export async function storedPhoneMessage(being: string, messageId: string): Promise<PhoneModeMessageModel | undefined> {
  const isIt = and(eq(id, messageId), eq(beingId, being));
  const [message] = await companionDatabase.db.select().from(phoneModeMessages).where(isIt);
  return message;
}

/** What stands next to a message in its conversation, the nearest first. */
export async function phoneMessagesBeside(
  place: Pick<PhoneModeMessageModel, "beingId" | "id" | "createdAt">,
  side: "older" | "newer",
  limit: number,
): Promise<PhoneModeMessageModel[]> {
  const isOlder = side === "older";
  const [isBeyond, isAtOrBeyond, order] = isOlder ? [lt, lte, desc] : [gt, gte, asc];
  // Rows with the same time are in the order of their ids. The first condition lets SQLite use an index.
  const isBeside = and(
    isAtOrBeyond(createdAt, place.createdAt),
    or(isBeyond(createdAt, place.createdAt), isBeyond(id, place.id)),
  );
  return companionDatabase.db
    .select()
    .from(phoneModeMessages)
    .where(and(eq(beingId, place.beingId), isBeside))
    .orderBy(order(createdAt), order(id))
    .limit(limit);
}
