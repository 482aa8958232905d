/*
 * Fills two chats, opens them in turns and prints the ratio of their shortest times next to its
 * budget. An opening lasts from openMessagesWindow to the first published list, which only restore
 * sets going.
 */
import { companionDatabase } from "@/data/database";
import { openMessagesWindow } from "./messages";

const ROUNDS = 30;

/** The first window of a chat with 50,000 messages, against one with 50. */
export default async function bench(): Promise<void> {
  await fill("long", 50_000);
  await fill("short", 50);
  const times = { long: Infinity, short: Infinity };
  for (let round = 0; round < ROUNDS; round++) {
    for (const chat of ["long", "short"] as const) times[chat] = Math.min(times[chat], await openingTime(chat));
  }
  await companionDatabase.close();
  console.log(`bench first-window-50000-messages ${(times.long / times.short).toFixed(2)} budget 1.2`);
}

function fill(chat_id: string, count: number): Promise<void> {
  // The count in front keeps the ids of the two chats apart, and the padding lets them grow with
  // the index: 50000000049 is the 50th message of the long chat, 50000049 the last of the short
  // one.
  const created = Array.from({ length: count }, (_, index) => ({
    id: `${count}${String(index).padStart(6, "0")}`,
    chat_id,
    role: index % 2 ? "assistant" : "user",
    text: `Message ${index}. `.repeat(8),
  }));
  return companionDatabase.write((writer) => writer.applyChanges({ messages: { created } }));
}

async function openingTime(chatId: string): Promise<number> {
  const startedAt = performance.now();
  await new Promise<void>((resolve) => {
    const window = openMessagesWindow(chatId, () => {
      window.close();
      resolve();
    });
    window.restore("");
  });
  return performance.now() - startedAt;
}
