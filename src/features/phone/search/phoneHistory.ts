import { createStore } from "zustand/vanilla";
import { orderPhoneMessages } from "@/conversation/phone/phoneMessageOrder";
import type { HistorySearchBatch, HistorySearchRecord } from "@/conversation/search";
import type { PhoneModeMessageModel } from "@/data/database/schema";
import { comparePhoneMessages, projectPhoneModeMessage, type PhoneModeMessage } from "@/data/projections/phoneMessage";
import { phoneMessagesBeside, phoneTexts, storedPhoneMessage } from "@/data/queries/phoneMessages";

export type PhoneHistoryRecord = HistorySearchRecord & { role: "user" | "assistant"; createdAt: number };

const BATCH = 200;

/** Returns a function that finds the next batch of messages containing the keyword, newest first. */
export function phoneHistoryBatches(keyword: string, beingIds: string[], range?: { start: number; end: number }) {
  const texts = phoneTexts(beingIds, keyword, range?.start);
  let end = range?.end ?? Number.MAX_SAFE_INTEGER;
  return async (): Promise<HistorySearchBatch<PhoneHistoryRecord>> => {
    let rows = await texts.before(end, BATCH);
    const done = rows.length < BATCH;
    if (!done) {
      // The messages of one moment come together, so that none is lost between two batches.
      end = rows.at(-1)!.createdAt;
      rows = [...rows.filter((row) => row.createdAt > end), ...(await texts.at(end))];
    }
    const found = rows.flatMap(projectPhoneModeMessage).sort(comparePhoneMessages).reverse();
    return { records: found.flatMap(asRecord), done };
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
  /** Whether there are more messages before and after the loaded ones. */
  more: { older: false, newer: false },
};

/** A conversation around one of its messages. Only the part that the user reads is loaded; `loadMore` extends it. */
export function createPhoneHistory(being: string, messageId: string) {
  const store = createStore(() => unread);
  const running = new Set<Side>();
  let rows: PhoneModeMessageModel[] = [];

  async function extend(side: Side): Promise<void> {
    const isOlder = side === "older";
    const from = rows.at(isOlder ? 0 : -1)!;
    const page = await phoneMessagesBeside(from, side, PAGE);
    rows = isOlder ? [...page.toReversed(), ...rows] : [...rows, ...page];
    const messages = orderPhoneMessages(rows.flatMap(projectPhoneModeMessage).filter(({ role }) => role !== "system"));
    store.setState(({ more }) => ({ messages, more: { ...more, [side]: page.length === PAGE } }));
  }

  async function open(): Promise<typeof unread.status> {
    const opened = await storedPhoneMessage(being, messageId);
    if (!opened) return "missing";
    rows = [opened];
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
