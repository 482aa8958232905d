import { useCallback, useMemo, useState } from "react";
import type { MessageWindow } from "@/conversation/viewport";

/** How many older rows one step adds, and how many a window around a target holds at least. */
const PAGE_SIZE = 30;

type MessageWindowOptions<Item> = {
  /** The whole list, oldest first. */
  data: readonly Item[];
  /** Names the list; another one starts a new window. */
  scopeKey: string;
  itemKey: (item: Item) => string;
  /** By which the target is found; the key when absent. */
  itemId?: (item: Item) => string;
  /** The message to open at. */
  targetId?: string;
  /** How many of the newest rows a window without a target begins with. */
  initialPageSize?: number;
};

/**
 * The part of a long list that is drawn: from its first row on to the end, so that new messages join it and older ones
 * come only when asked for.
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
    // Two presses before the next drawing load one page.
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
