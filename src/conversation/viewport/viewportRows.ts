import { latestOffset, type MessageIntent, type ViewportState } from "./viewportState";

/** Where a row lies in the content of the list. */
export type ViewportRowLayout = {
  y: number;
  height: number;
  /** True when the row is drawn and measured. Otherwise its place is estimated from the measured rows. */
  measured: boolean;
};

/** The rows, oldest first, and what the list knows about their places. */
export type ViewportRows = {
  keys: readonly string[];
  /** -1 when no row has this key or item id. */
  indexOf(keyOrId: string): number;
  layoutAt(index: number): ViewportRowLayout | undefined;
};

/** An open chat mostly asks for its newest rows. So this many are searched before a map of all rows is made. */
const NEWEST = 32;

/** Finds rows by their keys, or else by their ids. A long chat opens without a map of all its rows. */
export function rowFinder(keys: readonly string[], ids: () => readonly string[]): ViewportRows["indexOf"] {
  let all: Map<string, number> | undefined;
  function mapAll() {
    const places = new Map(ids().map((id, index) => [id, index]));
    keys.forEach((key, index) => places.set(key, index));
    return places;
  }
  return (keyOrId) => {
    for (let index = keys.length - 1; !all && index >= Math.max(0, keys.length - NEWEST); index--) {
      if (keys[index] === keyOrId) return index;
    }
    return (all ??= mapAll()).get(keyOrId) ?? -1;
  };
}

type MessageTarget = { offset: number; exact: boolean };

/**
 * The offset that shows a row as the intent asks, or null when no row has the key. Without `within`, `alignment`
 * divides the space that the row leaves free on the screen, so that a row too tall for the screen shows its beginning.
 */
export function resolveMessageTarget(
  rows: ViewportRows,
  { key, alignment, within }: MessageIntent,
  height: number,
): MessageTarget | null {
  const index = rows.indexOf(key);
  if (index < 0) return null;
  const row = rows.layoutAt(index) ?? { y: 0, height: 0, measured: false };
  const above = alignment * (within === undefined ? Math.max(0, height - row.height) : height);
  return { offset: row.y + (within ?? 0) - above, exact: row.measured };
}

const isMeasuredWithin = (row: ViewportRowLayout | undefined, contentHeight: number) =>
  row !== undefined && row.measured && row.height > 0 && row.y + row.height <= contentHeight + 1;

/** Whether the list stands where its first intent wants it, so that it can be shown without a jump. */
export function isAtInitialPosition(state: ViewportState, rows: ViewportRows, hasOlder: boolean): boolean {
  const { intent, offset, height, contentHeight } = state;
  if (!state.initialized || state.dirty || height <= 0) return false;
  // Older rows would still move the message.
  if (intent.kind === "message" && hasOlder && contentHeight <= height) return false;
  if (intent.kind === "hold" || rows.keys.length === 0) return true;

  const end = latestOffset(state);
  const lastIsMeasured = () => isMeasuredWithin(rows.layoutAt(rows.keys.length - 1), contentHeight);
  if (intent.kind === "latest") return lastIsMeasured() && Math.abs(offset - end) < 1;

  const target = resolveMessageTarget(rows, intent, height);
  return (
    target !== null &&
    target.exact &&
    state.exact &&
    state.target === target.offset &&
    isMeasuredWithin(rows.layoutAt(rows.indexOf(intent.key)), contentHeight) &&
    Math.abs(offset - Math.min(Math.max(0, target.offset), end)) < 1 &&
    (offset <= end || lastIsMeasured())
  );
}

/** The keys of the rows that are at least partly visible, oldest first. */
export function keysInSight(rows: ViewportRows, drawnKeys: string[], { offset, height }: ViewportState): string[] {
  return drawnKeys
    .map((key) => ({ key, index: rows.indexOf(key) }))
    .filter(({ index }) => {
      const row = rows.layoutAt(index);
      return row !== undefined && row.measured && row.y < offset + height && row.y + row.height > offset;
    })
    .sort((a, b) => a.index - b.index)
    .map(({ key }) => key);
}

/** Whether all rows are measured and fit on the screen. */
export function isShort({ height, contentHeight }: ViewportState, rows: ViewportRows): boolean {
  return (
    height > 0 &&
    contentHeight <= height &&
    rows.keys.every((_, index) => isMeasuredWithin(rows.layoutAt(index), contentHeight))
  );
}

/**
 * The button appears only while the user moves towards older rows, a full screen from the end; then it stays until the
 * end is near again.
 */
export function shouldShowReturnToLatest(shown: boolean, previous: ViewportState, state: ViewportState): boolean {
  const { height, contentHeight, offset } = state;
  const distance = latestOffset(state) - offset;
  const qualifies =
    state.active &&
    state.initialized &&
    height > 0 &&
    contentHeight > height &&
    state.intent.kind !== "latest" &&
    distance > 0.25 * height;
  if (!qualifies || shown) return qualifies;
  return (
    !state.suspended &&
    state.phase !== "idle" &&
    offset < previous.offset &&
    height === previous.height &&
    contentHeight === previous.contentHeight &&
    distance >= height
  );
}
