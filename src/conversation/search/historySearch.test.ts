import { createHistorySearch, historySearchPreview, type HistorySearchOptions } from "./historySearch";

const letters = (count: number) => "a".repeat(count);

test.each([
  [
    "keeps 18 before the match and 160 in all",
    letters(500) + "key" + letters(497),
    "…" + letters(18) + "key" + letters(139) + "…",
  ],
  [
    "starts with the text when the match is near",
    `${letters(5)}key${letters(300)}`,
    `${letters(5)}key${letters(152)}…`,
  ],
  ["leaves no half emoji at its edges", `🙂${letters(17)}key`, `…${letters(17)}key`],
  ["gives a short text whole", "a key", "a key"],
])("a preview %s", (_case, text, preview) => {
  expect(historySearchPreview(text, "key")).toBe(preview);
});

type Line = { id: string; beingId: string; text: string; place: number };

/** A search through `count` messages, loaded in batches. Every `each`th message contains the keyword. */
function aSearch(count: number, each: number, options: Partial<HistorySearchOptions<Line>> = {}) {
  const lines = Array.from({ length: count }, (_, place): Line => {
    return { id: String(place), beingId: String(place % 7), text: place % each === 0 ? "Tea?" : "tea", place };
  });
  const loadBatch = jest.fn(async () => ({ records: lines.splice(0, 250), done: lines.length === 0 }));
  const search = createHistorySearch({
    keyword: " Tea ",
    allowEmpty: false,
    grouped: false,
    groupCount: 0,
    cancelled: () => false,
    loadBatch,
    ...options,
  });
  return { search, loadBatch };
}

test("pages of 30 follow one another without a gap, and end", async () => {
  const { search } = aSearch(600, 9);
  const found: number[] = [];
  const sizes: number[] = [];
  for (let more = true; more;) {
    const page = await search.next();
    found.push(...page!.matches.map(({ place }) => place));
    sizes.push(page!.matches.length);
    more = page!.hasMore;
  }
  expect(sizes).toEqual([30, 30, 7]);
  expect(found).toEqual(Array.from({ length: 67 }, (_, index) => index * 9));
  expect(await search.next()).toEqual({ matches: [], hasMore: false });
});

test("a grouped search takes the first match of each being and stops with the last being", async () => {
  const { search, loadBatch } = aSearch(2000, 1, { grouped: true, groupCount: 7 });
  const page = await search.next();
  expect(page!.matches.map(({ id }) => id)).toEqual(["0", "1", "2", "3", "4", "5", "6"]);
  expect(page!.hasMore).toBe(false);
  expect(loadBatch).toHaveBeenCalledTimes(1);
});

test("a cancelled search gives nothing and loads no further", async () => {
  let cancelled = false;
  const { search, loadBatch } = aSearch(2000, 5000, { cancelled: () => cancelled });
  const page = search.next(() => (cancelled = true));
  expect(await page).toBeNull();
  expect(loadBatch).toHaveBeenCalledTimes(1);
});

test("without a keyword every message matches or none", async () => {
  expect(await aSearch(10, 1, { keyword: " " }).search.next()).toEqual({ matches: [], hasMore: false });
  const all = await aSearch(10, 1, { keyword: " ", allowEmpty: true }).search.next();
  expect(all!.matches.map(({ preview }) => preview)).toEqual(Array(10).fill("Tea?"));
});
