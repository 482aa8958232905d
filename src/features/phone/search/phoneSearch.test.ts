/*
 * Checks the search for texts, the loading of a conversation around a message and the limits of a
 * day. The text and conversation tests run against the database, which is emptied before each
 * test; `write` fills it and `find` reads a search to its last page.
 */
import { createHistorySearch } from "@/conversation/search/historySearch";
import { companionDatabase } from "@/data/database";
import { createPhoneHistory, phoneHistoryBatches } from "./phoneHistory";
import { phoneSearchDateRange } from "./phoneSearchDay";

beforeEach(() => companionDatabase.write((writer) => writer.reset()));

type Line = Record<string, string | number>;

const write = (lines: Line[]) =>
  companionDatabase.write((writer) => {
    // Values of a line win over these, so a test names only what matters to it.
    const common = { being_id: "mira", kind: "text_message", version: 1, payload_json: "{}", role: "user" };
    return writer.applyChanges({ phone_mode_messages: { created: lines.map((line) => ({ ...common, ...line })) } });
  });

async function find(keyword: string, beings = ["mira"]): Promise<string[]> {
  const search = createHistorySearch({
    keyword,
    allowEmpty: false,
    grouped: false,
    groupCount: 0,
    cancelled: () => false,
    loadBatch: phoneHistoryBatches(keyword, beings),
  });
  const ids: string[] = [];
  // Ids are collected in the order of the pages, so the tests also check that the newest come
  // first.
  for (;;) {
    const page = await search.next();
    ids.push(...page!.matches.map(({ id }) => id));
    if (!page!.hasMore) return ids;
  }
}

test("messages of one moment are found once each, however the batches fall", async () => {
  // 450 messages are more than two batches of 200. The first batch is full and ends within moment
  // 5, so all messages of that moment are fetched with it.
  const ids = Array.from({ length: 450 }, (_, place) => `m${String(place).padStart(3, "0")}`);
  await write(ids.map((id) => ({ id, text: "tea", created_at: 5 })));
  expect(await find("tea")).toEqual(ids.toReversed());
});

test("only what was said, exactly as written, is found", async () => {
  await write([
    { id: "1", text: "100% tea", created_at: 1 },
    { id: "2", text: "Tea", created_at: 2 },
    { id: "3", text: "tea", created_at: 3, payload_json: '{"withdrawn":true}' },
    { id: "4", text: "tea", created_at: 4, kind: "sticker_message" },
    { id: "5", text: "tea", created_at: 5, being_id: "noa" },
    { id: "6", text: "tea", created_at: 6, kind: "" },
    { id: "7", text: '"\\\n☕"', created_at: 7 },
  ]);
  // Message 2 differs in case, 3 is withdrawn, 4 is a sticker and 5 belongs to another being.
  // Message 6 counts as text although its kind is empty.
  expect(await find("tea")).toEqual(["6", "1"]);
  expect(await find("tea", ["mira", "noa"])).toEqual(["6", "5", "1"]);
  // A percent sign or an underscore stands for itself and isn't a wildcard.
  expect(await find("%")).toEqual(["1"]);
  expect(await find('\\\n☕"')).toEqual(["7"]);
  expect(await find("t_a")).toEqual([]);
});

test("a conversation opens at a message and grows to both sides, without gap or repeat", async () => {
  const ids = Array.from({ length: 500 }, (_, place) => `m${String(place).padStart(3, "0")}`);
  // Five messages of each moment
  await write(ids.map((id, place) => ({ id, text: id, created_at: Math.floor(place / 5) })));
  // Moment 7 belongs to places 35 to 39, which lie before all the ranges expected below.
  await write([{ id: "gone", text: "tea", created_at: 7, payload_json: '{"withdrawn":true}' }]);
  const history = createPhoneHistory("mira", "m252");
  const shown = () => history.store.getState().messages.map(({ id }) => id);
  await history.open();
  // 90 messages on each side of place 252 are 162 to 342.
  expect(shown()).toEqual(ids.slice(162, 343));
  // The second "older" comes while the first is running and is ignored, so each side grows by one
  // page, to 72 and 432.
  await Promise.all((["older", "older", "newer"] as const).map(history.loadMore));
  expect(shown()).toEqual(ids.slice(72, 433));
  // Only 67 newer messages are left. A page that isn't full marks the end, and the next call reads
  // nothing.
  await history.loadMore("newer");
  await history.loadMore("newer");
  expect(shown()).toEqual(ids.slice(72));

  for (const [being, id] of [
    ["mira", "gone"],
    ["noa", "m252"],
  ] as const) {
    const missing = createPhoneHistory(being, id);
    await missing.open();
    expect(missing.store.getState().status).toBe("missing");
  }
});

test("a day lasts from midnight to midnight in its zone, also when the clocks change", () => {
  const hours = (day: string, zone: string) => {
    const range = phoneSearchDateRange(day, zone);
    return range && [new Date(range.start).toISOString(), (range.end - range.start) / 3_600_000];
  };
  // On this day New York puts its clocks forward, so the day has 23 hours.
  expect(hours("2024-03-10", "America/New_York")).toEqual(["2024-03-10T05:00:00.000Z", 23]);
  expect(hours("2024-03-10", "Asia/Shanghai")).toEqual(["2024-03-09T16:00:00.000Z", 24]);
  for (const day of ["2024-3-10", "2024-02-30", ""]) expect(hours(day, "UTC")).toBeNull();
  expect(hours("2024-03-10", "Nowhere/Land")).toBeNull();
});
