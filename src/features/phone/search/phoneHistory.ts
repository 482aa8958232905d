import {
  and,
  asc,
  desc,
  eq,
  getTableColumns,
  gt,
  gte,
  inArray,
  lt,
  lte,
  or,
  sql,
  type SQL,
  type SQLWrapper,
} from "drizzle-orm";
import { createStore } from "zustand/vanilla";
import { orderPhoneMessages } from "@/conversation/phone/phoneMessageOrder";
import type { HistorySearchBatch, HistorySearchRecord } from "@/conversation/search";
import { companionDatabase } from "@/data/database";
import { phoneModeMessages, type PhoneModeMessageModel } from "@/data/database/schema";
import { comparePhoneMessages, projectPhoneModeMessage, type PhoneModeMessage } from "@/data/projections/phoneMessage";

export type PhoneHistoryRecord = HistorySearchRecord & { role: "user" | "assistant"; createdAt: number };

/** The first hits come from few rows; whoever looks for a rare word shouldn't wait for hundreds of queries. */
const FIRST_BATCH = 200;
const LARGEST_BATCH = 3_200;
const { id, beingId, kind, role, createdAt } = phoneModeMessages;

type Place = { id: string; createdAt: number };

/** Rows with one time stand in the order of their ids. The first condition is what an index can answer. */
const isBefore = (place: Place) =>
  and(lte(createdAt, place.createdAt), or(lt(createdAt, place.createdAt), lt(id, place.id)));
const isAfter = (place: Place) =>
  and(gte(createdAt, place.createdAt), or(gt(createdAt, place.createdAt), gt(id, place.id)));

/** Many rows as one value: the database takes far longer to hand over thousands of rows than to read them. */
const asJson = (rows: Record<keyof PhoneModeMessageModel, SQLWrapper>) =>
  sql<string>`json_group_array(json_object(${sql.join(
    Object.keys(getTableColumns(phoneModeMessages)).map((field) => sql`${field}, ${rows[field as keyof typeof rows]}`),
    sql`, `,
  )}))`;

/** Gives what was written on the phone with the keyword in it, batch by batch and the newest first. */
export function phoneHistoryBatches(keyword: string, beingIds: string[], range?: { start: number; end: number }) {
  // Of several beings the messages are read by time: by being, each batch would have to sort them all. The plus sign
  // keeps the database from that.
  const isAmong = beingIds.length === 1 ? eq(beingId, beingIds[0]!) : inArray(sql`+${beingId}`, beingIds);
  const isSearched = and(
    isAmong,
    inArray(sql`+${kind}`, ["text_message", ""]),
    inArray(role, ["user", "assistant"]),
    range && gte(createdAt, range.start),
  );
  async function read(when: SQL, limit = -1): Promise<PhoneModeMessageModel[]> {
    const { db } = companionDatabase;
    // By time alone: that is the order of the index, so that the database needn't sort anything.
    const rows = db
      .select()
      .from(phoneModeMessages)
      .where(and(isSearched, when))
      .orderBy(desc(createdAt))
      .limit(limit)
      .as("rows");
    const [all] = await db.select({ json: asJson(rows) }).from(rows);
    return JSON.parse(all!.json) as PhoneModeMessageModel[];
  }
  let end = range?.end ?? Number.MAX_SAFE_INTEGER;
  let size = FIRST_BATCH;
  return async (): Promise<HistorySearchBatch<PhoneHistoryRecord>> => {
    let rows = await read(lt(createdAt, end), size);
    const done = rows.length < size;
    if (!done) {
      // The messages of one moment come together, so that none is lost between two batches.
      end = rows.at(-1)!.createdAt;
      rows = [...rows.filter((row) => row.createdAt > end), ...(await read(eq(createdAt, end)))];
    }
    size = Math.min(size * 2, LARGEST_BATCH);
    // Reading a row costs far more than looking at its text.
    const found = rows.filter(({ text }) => text.includes(keyword)).flatMap(projectPhoneModeMessage);
    return { records: found.sort(comparePhoneMessages).reverse().flatMap(asRecord), done };
  };
}

function asRecord(message: PhoneModeMessage): PhoneHistoryRecord[] {
  const { id, being_id, text, role, created_at, withdrawn } = message;
  return role === "system" || withdrawn ? [] : [{ id, beingId: being_id, text, role, createdAt: created_at }];
}

const PAGE = 90;
type Side = "older" | "newer";

const unread = {
  status: "loading" as "loading" | "ready" | "missing" | "failed",
  /** Oldest first. */
  messages: [] as PhoneModeMessage[],
  /** On which sides the conversation goes on. */
  more: { older: false, newer: false },
};

/** A conversation at one of its messages. However long it is, only what is read of it is loaded: `loadMore` goes on. */
export function createPhoneHistory(being: string, messageId: string) {
  const store = createStore(() => unread);
  const isOfBeing = eq(beingId, being);
  const running = new Set<Side>();
  let rows: PhoneModeMessageModel[] = [];

  async function extend(side: Side): Promise<void> {
    const isOlder = side === "older";
    const from = rows.at(isOlder ? 0 : -1)!;
    const page = await companionDatabase.db
      .select()
      .from(phoneModeMessages)
      .where(and(isOfBeing, isOlder ? isBefore(from) : isAfter(from)))
      .orderBy(...(isOlder ? [desc(createdAt), desc(id)] : [asc(createdAt), asc(id)]))
      .limit(PAGE);
    rows = isOlder ? [...page.toReversed(), ...rows] : [...rows, ...page];
    const messages = orderPhoneMessages(rows.flatMap(projectPhoneModeMessage).filter(({ role }) => role !== "system"));
    store.setState(({ more }) => ({ messages, more: { ...more, [side]: page.length === PAGE } }));
  }

  async function open(): Promise<typeof unread.status> {
    const { db } = companionDatabase;
    rows = await db
      .select()
      .from(phoneModeMessages)
      .where(and(eq(id, messageId), isOfBeing));
    if (rows.length === 0) return "missing";
    await extend("newer");
    await extend("older");
    const found = store.getState().messages.find((message) => message.id === messageId);
    return found && !found.withdrawn ? "ready" : "missing";
  }

  const warn = (failure: unknown) => console.warn("[history search] conversation not read", { error: String(failure) });
  return {
    store,
    async open(): Promise<void> {
      const status = await open().catch((failure: unknown) => {
        warn(failure);
        return "failed" as const;
      });
      store.setState({ status });
    },
    /** After a failure the next call asks for the same page. */
    async loadMore(side: Side): Promise<void> {
      const { status, more } = store.getState();
      if (status !== "ready" || !more[side] || running.has(side)) return;
      running.add(side);
      await extend(side).catch(warn);
      running.delete(side);
    },
  };
}
