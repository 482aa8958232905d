import { companionDatabase } from "@/data/database";
import { openPhoneMessages } from "./phoneMessage";

const ROUNDS = 30;

/** Opening the phone's conversation of 50,000 messages, against one with 50. */
export default async function bench(): Promise<void> {
  await fill("long", 50_000);
  await fill("short", 50);
  const times = { long: Infinity, short: Infinity };
  for (let round = 0; round < ROUNDS; round++) {
    for (const being of ["long", "short"] as const) times[being] = Math.min(times[being], await openingTime(being));
  }
  await companionDatabase.close();
  console.log(`bench phone-of-50000-messages ${(times.long / times.short).toFixed(2)} budget 1.2`);
}

function fill(being_id: string, count: number): Promise<void> {
  const created = Array.from({ length: count }, (_, index) => ({
    id: `${count}${String(index).padStart(6, "0")}`,
    being_id,
    role: index % 2 ? "assistant" : "user",
    text: `Message ${index}. `.repeat(4),
    payload_json: "{}",
    created_at: index,
  }));
  return companionDatabase.write((writer) => writer.applyChanges({ phone_mode_messages: { created } }));
}

async function openingTime(beingId: string): Promise<number> {
  const startedAt = performance.now();
  await new Promise<void>((resolve) => {
    const conversation = openPhoneMessages(beingId, () => {
      conversation.stop();
      resolve();
    });
  });
  return performance.now() - startedAt;
}
