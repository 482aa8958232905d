/*
 * Measures the phone search on a filled database and prints two ratios, each beside its budget.
 * `bench` resets and fills the database for each size, and `least` keeps the shortest of several
 * runs. The larger size must come last, because the second comparison uses the messages it leaves
 * behind.
 */
import { createHistorySearch } from "@/conversation/search/historySearch";
import { companionDatabase } from "@/data/database";
import { phoneModeMessages } from "@/data/database/schema";
import { phoneHistoryBatches } from "./phoneHistory";

const ROUNDS = 60;
const beings = ["mira", "noa", "wren"];

/**
 * Compares the time to the first hits among 50,000 and among 500 messages of several beings. Then compares the search
 * for a word that no message contains with a single query for all texts.
 */
export default async function bench(): Promise<void> {
  const times = { 500: Infinity, 50_000: Infinity };
  for (const count of [500, 50_000] as const) {
    await companionDatabase.write((writer) => writer.reset());
    await companionDatabase.write((writer) =>
      writer.applyChanges({
        phone_mode_messages: { created: Array.from({ length: count }, (_, place) => line(place)) },
      }),
    );
    times[count] = await least(ROUNDS, () => firstPage("Message"));
  }
  const { db } = companionDatabase;
  const { id, text, createdAt } = phoneModeMessages;
  const reading = await least(5, () => db.select({ id, text, createdAt }).from(phoneModeMessages));
  // No line contains this word, so the search has to go through all texts before it can answer.
  const whole = await least(5, () => firstPage("heron"));
  await companionDatabase.close();
  console.log(`bench phone-search-of-50000-messages ${(times[50_000] / times[500]).toFixed(2)} budget 1.4`);
  console.log(`bench phone-search-without-a-hit ${(whole / reading).toFixed(2)} budget 1`);
}

/**
 * The shortest run is the one least disturbed by other work, which makes the ratios steadier than
 * an average would.
 */
async function least(rounds: number, job: () => PromiseLike<unknown>): Promise<number> {
  let time = Infinity;
  for (let round = 0; round < rounds; round++) {
    const startedAt = performance.now();
    await job();
    time = Math.min(time, performance.now() - startedAt);
  }
  return time;
}

/**
 * Place 4 gives the id "1000004", the being "noa", the role "user" and the moment 4. All ids have
 * seven digits, so they sort as text just as they do as numbers.
 */
const line = (place: number) => ({
  id: String(1_000_000 + place),
  being_id: beings[place % beings.length],
  role: place % 2 ? "assistant" : "user",
  text: `Message ${place}. `.repeat(4),
  payload_json: "{}",
  created_at: place,
});

const firstPage = (keyword: string) =>
  createHistorySearch({
    keyword,
    allowEmpty: false,
    grouped: false,
    groupCount: 0,
    cancelled: () => false,
    loadBatch: phoneHistoryBatches(keyword, beings),
  }).next();
