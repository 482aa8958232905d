import { breathe } from "@/platform/clock";

/** A message to search. Its other fields are returned with the match. */
export type HistorySearchRecord = {
  id: string;
  beingId: string;
  text: string;
};

export type HistorySearchBatch<Found extends HistorySearchRecord> = {
  records: readonly Found[];
  /** True for the last batch. */
  done: boolean;
};

export type HistorySearchOptions<Found extends HistorySearchRecord> = {
  keyword: string;
  /** Whether every message matches when there is no keyword. Otherwise none does. */
  allowEmpty: boolean;
  /** Returns only the first match of each being, and stops after `groupCount` beings. */
  grouped: boolean;
  groupCount: number;
  cancelled: () => boolean;
  loadBatch: () => Promise<HistorySearchBatch<Found>>;
};

type HistorySearchResult<Found extends HistorySearchRecord> = {
  matches: (Found & { preview: string })[];
  hasMore: boolean;
};

const BEFORE_MATCH = 18;
const PREVIEW_LENGTH = 160;
const PAGE_SIZE = 30;
const RECORDS_PER_TURN = 100;

/** The part of a text around the first occurrence of the keyword. */
export function historySearchPreview(text: string, keyword: string): string {
  const index = text.indexOf(keyword);
  const start = Math.max(0, index - BEFORE_MATCH);
  const end = Math.min(text.length, Math.max(start + PREVIEW_LENGTH, index + keyword.length));
  // Cutting may have split an emoji at either end: removes its remaining half.
  const shown = text.slice(start, end).replace(/^[\uDC00-\uDFFF]|[\uD800-\uDBFF]$/g, "");
  return `${start > 0 ? "…" : ""}${shown}${end < text.length ? "…" : ""}`;
}

/** Searches a history of any length page by page. Pauses regularly, so that the app stays responsive. */
export function createHistorySearch<Found extends HistorySearchRecord>(options: HistorySearchOptions<Found>) {
  const { grouped, groupCount, cancelled, loadBatch } = options;
  const keyword = options.keyword.trim();
  const matchedBeings = new Set<string>();
  let records: readonly Found[] = [];
  let position = 0;
  let done = keyword === "" && !options.allowEmpty;
  const hasMore = () => !done || position < records.length;

  function scan(matches: HistorySearchResult<Found>["matches"]): void {
    const end = Math.min(records.length, position + RECORDS_PER_TURN);
    while (position < end && matches.length < PAGE_SIZE) {
      const record = records[position++]!;
      if (!record.text.includes(keyword) || (grouped && matchedBeings.has(record.beingId))) continue;
      matches.push({ ...record, preview: historySearchPreview(record.text, keyword) });
      matchedBeings.add(record.beingId);
      if (grouped && matchedBeings.size >= groupCount) {
        done = true;
        records = [];
        return;
      }
    }
  }

  return {
    /** The next page, or null when the search was cancelled. */
    async next(
      onProgress?: (matches: HistorySearchResult<Found>["matches"]) => void,
    ): Promise<HistorySearchResult<Found> | null> {
      const matches: HistorySearchResult<Found>["matches"] = [];
      while (!cancelled() && matches.length < PAGE_SIZE && hasMore()) {
        if (position >= records.length) {
          const batch = await loadBatch();
          if (cancelled()) return null;
          ({ records, done } = batch);
          position = 0;
        }
        scan(matches);
        if (cancelled()) return null;
        onProgress?.([...matches]);
        // No pause is needed at the end of a batch, because loading the next one is a pause, too.
        if (matches.length < PAGE_SIZE && position < records.length) {
          await breathe();
        }
      }
      return cancelled() ? null : { matches, hasMore: hasMore() };
    },
  };
}
