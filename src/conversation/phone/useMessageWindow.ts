import { useCallback, useMemo, useState } from "react";
import type { MessageWindow } from "@/conversation/viewport";

/** Rows added by each step to older ones. A window around a target also contains at least this many. */
const PAGE_SIZE = 30;

type MessageWindowOptions<Item> = {
  /** The whole list, oldest first. */
  data: readonly Item[];
  /** Identifies the list. Another key starts a new window. */
  scopeKey: string;
  itemKey: (item: Item) => string;
  /** Id by which the target is found; by default the key. */
  itemId?: (item: Item) => string;
  /** The message to open at. */
  targetId?: string;
  /** Number of rows at the start, if there is no target. */
  initialPageSize?: number;
};

/**
 * Limits a long list to the rows that are drawn: from a first row to the end of the list. New messages appear by
 * themselves, older ones only through `loadOlder`.
 */
export function useMessageWindow<Item>(options: MessageWindowOptions<Item>) {
  const { data, scopeKey, itemKey, itemId = itemKey, targetId = "", initialPageSize = PAGE_SIZE } = options;
  const scope = JSON.stringify([scopeKey, targetId]);
  const [pinned, setPinned] = useState({ scope: "", firstKey: "" });
  const keys = useMemo(() => data.map(itemKey), [data, itemKey]);
  const target = useMemo(
    () => (targetId ? data.findIndex((item) => itemId(item) === targetId) : -1),
    [data, targetId, itemId],
  );

  const pinnedStart = pinned.scope === scope && pinned.firstKey ? keys.indexOf(pinned.firstKey) : -1;
  const newest = (count: number) => Math.max(keys.length - count, 0);
  const defaultStart = targetId ? Math.min(Math.max(target, 0), newest(PAGE_SIZE)) : newest(initialPageSize);
  const start = pinnedStart >= 0 ? pinnedStart : defaultStart;
  const firstKey = keys[start] ?? "";
  if (pinned.scope !== scope || pinned.firstKey !== firstKey) setPinned({ scope, firstKey });

  const rows = useMemo(() => data.slice(start), [data, start]);
  const loadOlder = useCallback(() => {
    if (start === 0) return;
    const next = { scope, firstKey: keys[Math.max(start - PAGE_SIZE, 0)]! };
    // Two quick presses load only one page.
    setPinned((now) => (now.scope === scope && now.firstKey === firstKey ? next : now));
  }, [scope, keys, start, firstKey]);
  const reset = useCallback(() => setPinned({ scope, firstKey: "" }), [scope]);

  const opensAtTarget = targetId !== "" && defaultStart === target;
  const viewport: MessageWindow<Item> = {
    scopeKey,
    data: rows,
    itemKey,
    itemId,
    initialNumToRender: opensAtTarget ? 10 : targetId ? PAGE_SIZE : initialPageSize,
    history: { hasOlder: start > 0, loadOlder },
  };
  return { viewport, reset, targetKey: keys[target] ?? "" };
}
