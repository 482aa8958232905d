import type { RowPlaces, RowRange } from "./rowPlaces";
import type { ViewportRows } from "./viewportRows";
import type { ViewportIntent, ViewportState } from "./viewportState";

/** Named by their keys, so that rows which come above don't displace them. */
type NamedRows = RowRange & { firstKey?: string; lastKey?: string; toEnd: boolean };

function nameRows({ first, end }: RowRange, keys: readonly string[]): NamedRows {
  return { first, end, firstKey: keys[first], lastKey: keys[end - 1], toEnd: end === keys.length };
}

type DrawnRowsOptions = {
  places: Pick<RowPlaces, "rowsBetween">;
  follow: boolean;
  initialIntent?: ViewportIntent;
  /** About as many as fill a screen. */
  initialRows: number;
  /** Only the screen itself is drawn until `drawAround`. */
  waits: boolean;
};

/** Knows which rows are drawn: those on the screen, and about a screen more on each side of it. */
export function createDrawnRows({ places, follow, initialIntent, initialRows, waits }: DrawnRowsOptions) {
  let drawn: NamedRows | undefined;
  let screensAround = waits ? 0 : 1;

  function rangeIn({ keys, indexOf }: ViewportRows, { intent }: ViewportState): RowRange {
    const count = keys.length;
    if (drawn) {
      const first = indexOf(drawn.firstKey ?? "");
      // For a user who reads further up, new rows at the end needn't be drawn.
      const end = drawn.toEnd && intent.kind === "latest" ? count : indexOf(drawn.lastKey ?? "") + 1;
      if (first >= 0 && end > first) return { first, end };
      // The drawn rows no longer exist, so the rows that are now in their places are drawn.
      if (drawn.first < count) return { first: drawn.first, end: Math.min(count, drawn.end) };
    }
    const middle = initialIntent?.kind === "message" ? indexOf(initialIntent.key) : -1;
    const start = middle >= 0 ? middle - initialRows / 2 : follow ? count - initialRows : 0;
    const first = Math.max(0, Math.floor(start));
    return { first, end: Math.min(count, first + initialRows) };
  }

  return {
    rangeIn,

    drawAround: () => void (screensAround = 1),

    /** Called when rows were added or removed: the drawn ones stay drawn. */
    keep(rows: ViewportRows, state: ViewportState): void {
      if (rows.keys.length) drawn = nameRows(rangeIn(rows, state), rows.keys);
    },

    coversScreen(rows: ViewportRows, state: ViewportState): boolean {
      const seen = places.rowsBetween(state.offset, state.offset + state.height);
      const now = rangeIn(rows, state);
      return seen.first >= now.first && seen.end <= now.end;
    },

    /**
     * Draws more rows while the user scrolls, before less than half a screen of them is left ahead. Returns whether the
     * drawn rows have changed.
     */
    follow(rows: ViewportRows, state: ViewportState, cause: string): boolean {
      const { offset, height } = state;
      if (height <= 0) return false;
      const around = screensAround * height;
      const needed = places.rowsBetween(offset - around / 2, offset + height + around / 2);
      const now = rangeIn(rows, state);
      // While the user stays at the end of a long conversation, the drawn rows become more and more, so spare ones are
      // removed.
      const hasSpare = screensAround > 0 && now.end - now.first > 2 * (needed.end - needed.first);
      if (needed.first >= now.first && needed.end <= now.end && !hasSpare) return false;
      let { first, end } = places.rowsBetween(offset - around, offset + height + around);
      if (cause !== "native-scroll") {
        // When rows were added above, the list's corrected offset arrives later. Until then the rows on the screen must
        // stay drawn.
        if (first > now.end || end < now.first) return false;
        first = Math.min(first, now.first);
        end = Math.max(end, now.end);
      }
      if (first === now.first && end === now.end) return false;
      drawn = nameRows({ first, end }, rows.keys);
      return true;
    },
  };
}
