/*
 * Runs the search over the stored phone messages and gives a component its hits and their state.
 * Everything that defines a search is joined into one scope; when it changes, the old search is
 * cancelled and a new one starts after a pause. Results are kept with their scope, so a render
 * with a newer scope never shows old hits. The timer asks for the first page and `loadMore` for
 * the following ones, both through `loadPage`.
 */
import { useEffect, useRef, useState } from "react";
import { createHistorySearch } from "@/conversation/search";
import { useFirstFill } from "@/data/sync/firstFill";
import { systemClock } from "@/platform/clock";
import { session } from "@/session/state";
import { phoneHistoryBatches, type PhoneHistoryRecord } from "./phoneHistory";
import { phoneSearchDateRange } from "./phoneSearchDay";

const TYPING_PAUSE_MS = 300;

export type PhoneHistoryMatch = PhoneHistoryRecord & { preview: string };

const idle = { matches: [] as PhoneHistoryMatch[], loading: false, hasMore: false, error: false };

/** Finds phone messages on this device, the newest first and page by page. A day narrows the search to it. */
export function usePhoneHistorySearch(
  userId: string,
  phoneBeingIds: readonly string[],
  beingId: string,
  input: string,
  day = "",
  timeZone = "UTC",
) {
  const [submits, setSubmits] = useState(0);
  const isFilling = useFirstFill((fill) => fill.isRunning);
  const keyword = input.trim();
  // Sorted and joined, the same ids give the same string, so a new array or another order doesn't
  // restart the search.
  const beings = [...phoneBeingIds].sort().join(" ");
  // The count of submits lets the same text be searched again. The end of the first fill also
  // restarts the search, as messages may have arrived since.
  const scope = JSON.stringify([userId, beingId, beings, keyword, day, timeZone, submits, isFilling]);
  const [shown, setShown] = useState({ scope: "", ...idle });
  const loadPage = useRef<() => Promise<void>>(undefined);
  const lastSubmit = useRef(submits);

  useEffect(() => {
    let isOver = false;
    const cancelled = () => isOver || session().userId !== userId;
    const publish = (state: Partial<typeof idle>) => {
      if (!cancelled()) setShown({ scope, ...idle, ...state });
    };
    // Undefined means no day was asked for; null means the day or zone is invalid, which is shown
    // as an error.
    const range = day ? phoneSearchDateRange(day, timeZone) : undefined;
    const among = beings.split(" ").filter((id) => id && (!beingId || id === beingId));
    const isActive = userId !== "" && among.length > 0 && range !== null && (keyword !== "" || range !== undefined);
    publish({ loading: isActive, error: range === null });
    if (!isActive) return;

    const search = createHistorySearch({
      keyword,
      allowEmpty: range !== undefined,
      grouped: false,
      groupCount: 0,
      cancelled,
      loadBatch: phoneHistoryBatches(keyword, among, range),
    });
    let found: PhoneHistoryMatch[] = [];
    let isLoading = false;
    loadPage.current = async () => {
      if (isLoading) return;
      isLoading = true;
      let count = -1;
      const showPart = (part: PhoneHistoryMatch[]) => {
        // Starting at -1, the first empty part is published and shows the loading state; later
        // parts only if their size changed.
        if (part.length === count) return;
        count = part.length;
        publish({ matches: [...found, ...part], loading: true, hasMore: true });
      };
      showPart([]);
      try {
        const page = await search.next(showPart);
        found = [...found, ...(page?.matches ?? [])];
        publish({ matches: found, hasMore: page?.hasMore });
      } catch (failure) {
        console.warn("[history search] failed", { error: String(failure) });
        publish({ matches: found, error: true });
      }
      isLoading = false;
    };
    // Only a submit skips the pause. Remembering its count makes the next typed letter wait again.
    const isAskedFor = lastSubmit.current !== submits;
    lastSubmit.current = submits;
    const timer = systemClock.setTimeout(() => void loadPage.current?.(), isAskedFor ? 0 : TYPING_PAUSE_MS);
    return () => {
      isOver = true;
      loadPage.current = undefined;
      systemClock.clearTimeout(timer);
    };
  }, [scope, userId, beingId, beings, keyword, day, timeZone, submits]);

  const isCurrent = shown.scope === scope;
  const isAsked = Boolean(keyword || day);
  const { matches, loading, hasMore, error } = isCurrent ? shown : { ...idle, loading: isAsked };
  return {
    matches,
    // While the first sync is running, missing results may still arrive.
    loading: loading || (isFilling && isAsked && matches.length === 0 && !error),
    hasMore,
    error,
    loadMore: () => void (isCurrent && hasMore && !loading && loadPage.current?.()),
    submit: () => setSubmits((count) => count + 1),
  };
}
