/*
 * Times how long a conversation takes to show its first messages, for the chat window and for the
 * simulated phone. Each kind supplies its table, its own message fields and a way to open a
 * conversation; filling, timing and printing are shared. The long and the short conversation take
 * turns, and only the shortest time of each counts.
 */
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { openMessagesWindow } from "./messages";
import { openPhoneMessages } from "./phoneMessage";

const ROUNDS = 300;

interface Kind {
  name: string;
  table: "messages" | "phone_mode_messages";
  message(conversation: string, index: number): JsonRecord;
  /** Calls `shown` when the first messages are there. Returns the function that closes the conversation. */
  open(conversation: string, shown: () => void): () => void;
}

const kinds: Kind[] = [
  {
    name: "first-window-50000-messages",
    table: "messages",
    message: (chat_id, index) => ({ chat_id, text: `Message ${index}. `.repeat(8) }),
    open(chatId, shown) {
      const window = openMessagesWindow(chatId, shown);
      // Nothing is read for the list until restore is called.
      window.restore("");
      return window.close;
    },
  },
  {
    name: "phone-of-50000-messages",
    table: "phone_mode_messages",
    // The phone list is ordered by created_at and then by id, so the index gives each message its
    // own time.
    message(being_id, index) {
      return { being_id, text: `Message ${index}. `.repeat(4), payload_json: "{}", created_at: index };
    },
    open: (beingId, shown) => openPhoneMessages(beingId, shown).stop,
  },
];

/** Opening a conversation of 50,000 messages, against one with 50. */
export default async function bench(): Promise<void> {
  for (const kind of kinds) {
    await fill(kind, "long", 50_000);
    await fill(kind, "short", 50);
    const times = { long: Infinity, short: Infinity };
    for (let round = 0; round < ROUNDS; round++) {
      for (const one of ["long", "short"] as const) times[one] = Math.min(times[one], await openingTime(kind, one));
    }
    console.log(`bench ${kind.name} ${(times.long / times.short).toFixed(2)} budget 1.2`);
  }
  await companionDatabase.close();
}

function fill({ table, message }: Kind, conversation: string, count: number): Promise<void> {
  const created = Array.from({ length: count }, (_, index) => ({
    id: `${count}${String(index).padStart(6, "0")}`,
    role: index % 2 ? "assistant" : "user",
    ...message(conversation, index),
  }));
  return companionDatabase.write((writer) => writer.applyChanges({ [table]: { created } }));
}

async function openingTime({ open }: Kind, conversation: string): Promise<number> {
  const startedAt = performance.now();
  let close = () => {};
  await new Promise<void>((resolve) => (close = open(conversation, resolve)));
  // The promise's function has run to its end by now, so close is the one that open returned.
  // Closing comes after the time is taken and isn't part of it.
  const time = performance.now() - startedAt;
  close();
  return time;
}
