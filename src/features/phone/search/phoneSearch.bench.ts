import { createHistorySearch } from "@/conversation/search/historySearch";
import { companionDatabase } from "@/data/database";
import { phoneHistoryBatches } from "./phoneHistory";

const ROUNDS = 60;
const beings = ["mira", "noa", "wren"];

/** The first hits among several beings' messages: 50,000 of them, against 500. */
export default async function bench(): Promise<void> {
  const times = { 500: Infinity, 50_000: Infinity };
  for (const count of [500, 50_000] as const) {
    await companionDatabase.write((writer) => writer.reset());
    await companionDatabase.write((writer) =>
      writer.applyChanges({
        phone_mode_messages: { created: Array.from({ length: count }, (_, place) => line(place)) },
      }),
    );
    for (let round = 0; round < ROUNDS; round++) times[count] = Math.min(times[count], await firstPage());
  }
  await companionDatabase.close();
  console.log(`bench phone-search-of-50000-messages ${(times[50_000] / times[500]).toFixed(2)} budget 1.4`);
}

const line = (place: number) => ({
  id: String(1_000_000 + place),
  being_id: beings[place % beings.length],
  role: place % 2 ? "assistant" : "user",
  text: `Message ${place}. `.repeat(4),
  payload_json: "{}",
  created_at: place,
});

async function firstPage(): Promise<number> {
  const startedAt = performance.now();
  await createHistorySearch({
    keyword: "Message",
    allowEmpty: false,
    grouped: false,
    groupCount: 0,
    cancelled: () => false,
    loadBatch: phoneHistoryBatches("Message", beings),
  }).next();
  return performance.now() - startedAt;
}
