import { createRowPlaces, type RowRange } from "./rowPlaces";
import {
  isAtInitialPosition,
  isShort,
  resolveMessageTarget,
  shouldShowReturnToLatest,
  type ViewportRows,
} from "./viewportRows";
import {
  createViewportState,
  type MessageIntent,
  type ViewportEvent,
  type ViewportIntent,
  type ViewportState,
} from "./viewportState";
import { createVisibilityStore } from "./visibility";

/** Loads older rows of the caller. */
export type ViewportHistory = { hasOlder: boolean; loadOlder: () => void };

export type ViewportPositionReport = {
  state: ViewportState;
  /** Oldest first. */
  visibleKeys: string[];
  /** The first visible row, and how far the reader is into it. */
  anchor: { key: string; within: number } | null;
};

export type ViewportActions = {
  follow(): void;
  seek(key: string, alignment?: number, within?: number): void;
  /** Gives the operation by which `resolve` and `browseEarlier` can end the hold. */
  hold(): number;
  browseEarlier(operation?: number): void;
  resolve(operation: number, key: string, alignment?: number): void;
};

type ViewportInputs = {
  rows: ViewportRows;
  history?: ViewportHistory;
  onPosition?: (report: ViewportPositionReport) => void;
  onUserScrollStart?: () => void;
  hasReturnToLatest: boolean;
};

type Options = {
  instance: string;
  follow: boolean;
  waitForInitialPosition: boolean;
  initialRows: number;
  initialIntent?: ViewportIntent;
  /** What the component draws differently. */
  onChange: (view: ViewportView) => void;
};

export type ViewportView = { revealed: boolean; showsReturnToLatest: boolean };

/** The rows in and around the screen, named by their keys, so that rows which come above don't displace them. */
type DrawnRows = RowRange & { firstKey?: string; lastKey?: string; toEnd: boolean };

function nameRows({ first, end }: RowRange, keys: readonly string[]): DrawnRows {
  return { first, end, firstKey: keys[first], lastKey: keys[end - 1], toEnd: end === keys.length };
}

type Driver = { dispatch: (event: ViewportEvent) => void; isCurrentIdle: (reported: ViewportState) => boolean };

export type ViewportController = ReturnType<typeof createViewportController>;

const noRows: ViewportRows = { keys: [], indexOf: () => -1, layoutAt: () => undefined };

/**
 * The logic thread's half of a viewport: it learns of the list through reports, which always lag behind the UI thread,
 * so each of its answers names the operation or the gesture that it was made for.
 */
export function createViewportController(options: Options) {
  const { instance, follow, waitForInitialPosition, initialRows, initialIntent, onChange } = options;
  const visibility = createVisibilityStore();
  const places = createRowPlaces();
  let driver: Driver | undefined;
  let inputs: ViewportInputs = { rows: noRows, hasReturnToLatest: false };
  let last = createViewportState(follow);
  let view: ViewportView = { revealed: !waitForInitialPosition, showsReturnToLatest: false };
  let drawn: DrawnRows | undefined;
  /** Screens of rows that are drawn on each side of the visible one: none until the reader sees that one. */
  let screensAround = waitForInitialPosition ? 0 : 1;
  let operations = 0;
  let visibleKeys: string[] = [];
  let logged = { line: "", at: 0 };
  /** An older page is on its way: the anchored row can be placed once the first row is another one. */
  let pendingAnchor: { operation: number; firstKey: string } | undefined;
  let loadedInGesture = false;
  let firstKeyAtLoad: string | undefined;

  const dispatch = (event: ViewportEvent) => driver?.dispatch(event);
  const firstKey = () => inputs.rows.keys[0] ?? "";

  function change(next: Partial<ViewportView>) {
    view = { ...view, ...next };
    onChange(view);
  }

  function reveal() {
    if (view.revealed || !last.active) return;
    const isThere = () => isAtInitialPosition(last, inputs.rows, inputs.history?.hasOlder ?? false) && isScreenDrawn();
    if (last.interacted || isThere()) change({ revealed: true });
  }

  function isScreenDrawn(): boolean {
    const seen = places.rowsBetween(last.offset, last.offset + last.height);
    const now = drawnRows(inputs.rows);
    return seen.first >= now.first && seen.end <= now.end;
  }

  /** Draws a screen more on each side, before the reader has used up half of it. */
  function drawRows(cause: string) {
    const { offset, height } = last;
    const { rows } = inputs;
    if (height <= 0) return;
    const around = screensAround * height;
    const needed = places.rowsBetween(offset - around / 2, offset + height + around / 2);
    const now = drawnRows(rows);
    // Who stays at the end of a long talk gathers rows.
    const hasSpare = screensAround > 0 && now.end - now.first > 2 * (needed.end - needed.first);
    if (needed.first >= now.first && needed.end <= now.end && !hasSpare) return;
    let { first, end } = places.rowsBetween(offset - around, offset + height + around);
    if (cause !== "native-scroll") {
      // Rows may have come above, and the offset that makes up for them is still on its way: what is read stays drawn.
      if (first > now.end || end < now.first) return;
      first = Math.min(first, now.first);
      end = Math.max(end, now.end);
    }
    if (first === now.first && end === now.end) return;
    drawn = nameRows({ first, end }, rows.keys);
    change({});
  }

  function drawnRows({ keys, indexOf }: ViewportRows): RowRange {
    const count = keys.length;
    if (drawn) {
      const first = indexOf(drawn.firstKey ?? "");
      // Who reads further up needn't see what comes below.
      const end = drawn.toEnd && last.intent.kind === "latest" ? count : indexOf(drawn.lastKey ?? "") + 1;
      if (first >= 0 && end > first) return { first, end };
      // What was drawn has gone: the same places hold what came instead.
      if (drawn.first < count) return { first: drawn.first, end: Math.min(count, drawn.end) };
    }
    const middle = initialIntent?.kind === "message" ? indexOf(initialIntent.key) : -1;
    const start = middle >= 0 ? middle - initialRows / 2 : follow ? count - initialRows : 0;
    const first = Math.max(0, Math.floor(start));
    return { first, end: Math.min(count, first + initialRows) };
  }

  function findVisibleKeys(): string[] {
    const { rows } = inputs;
    const top = last.offset;
    const bottom = top + last.height;
    return places
      .drawnKeys()
      .map((key) => ({ key, index: rows.indexOf(key) }))
      .filter(({ index }) => {
        const row = rows.layoutAt(index);
        return row !== undefined && row.measured && row.y < bottom && row.y + row.height > top;
      })
      .sort((a, b) => a.index - b.index)
      .map(({ key }) => key);
  }

  function readingAnchor(): ViewportPositionReport["anchor"] {
    const key = visibleKeys[0];
    const row = key === undefined ? undefined : inputs.rows.layoutAt(inputs.rows.indexOf(key));
    return key === undefined || !row ? null : { key, within: last.offset - row.y };
  }

  function publishPosition() {
    visibility.publish(view.revealed && !last.suspended ? visibleKeys : []);
    if (view.revealed) inputs.onPosition?.({ state: last, visibleKeys, anchor: readingAnchor() });
  }

  function loadOlder() {
    const { rows, history } = inputs;
    if (!history?.hasOlder || last.suspended || last.phase !== "idle") return;
    const userAtTop =
      last.interacted &&
      last.intent.kind === "hold" &&
      last.height > 0 &&
      last.offset < 0.2 * last.height &&
      !loadedInGesture;
    if (!userAtTop && (firstKey() === firstKeyAtLoad || !isShort(last, rows))) return;
    if (!driver?.isCurrentIdle(last)) return;

    loadedInGesture = true;
    firstKeyAtLoad = firstKey();
    const anchor = readingAnchor();
    if (last.intent.kind === "hold" && anchor) {
      const operation = ++operations;
      pendingAnchor = { operation, firstKey: firstKey() };
      const { gestureAt, operation: previousOperation } = last;
      const intent: ViewportIntent = { kind: "message", alignment: 0, ...anchor };
      dispatch({ type: "anchor", gestureAt, previousOperation, operation, intent });
    }
    history.loadOlder();
  }

  function resolveTarget() {
    const { intent, operation } = last;
    if (!last.active || intent.kind !== "message") return;
    const { rows } = inputs;
    const target = resolveMessageTarget(rows, intent, last.height);
    if (!target) {
      if (last.target !== null) dispatch({ type: "invalidate", operation });
      return;
    }
    const anchor = pendingAnchor?.operation === operation ? pendingAnchor : undefined;
    if (anchor && (firstKey() === anchor.firstKey || !target.exact)) return;
    // The rows are measured before the content that they make higher: its old end would cut the way short.
    const row = rows.layoutAt(rows.indexOf(intent.key));
    if (target.exact && row && row.y + row.height > last.contentHeight + 1) return;
    if (anchor) pendingAnchor = undefined;
    if (target.offset !== last.target || target.exact !== last.exact) {
      dispatch({ type: "resolve", operation, ...target });
    }
  }

  function log(cause: string) {
    const { operation, phase, offset, height, contentHeight } = last;
    const intent = last.intent.kind;
    const line = `${intent} ${operation} ${phase}`;
    const now = Date.now();
    if (line === logged.line && !cause.startsWith("ignored-") && now - logged.at < 1000) return;
    logged = { line, at: now };
    console.info("[OstrelViewport]", { instance, operation, cause, intent, phase, offset, height, contentHeight });
  }

  function request(intent: ViewportIntent, initial = false): number {
    const operation = ++operations;
    dispatch({ type: "intent", intent, operation, initial, at: Date.now() });
    return operation;
  }

  const actions: ViewportActions = {
    follow: () => void request({ kind: "latest" }),
    seek: (key, alignment = 0.5, within) => void request({ kind: "message", key, alignment, within }),
    hold() {
      // Whoever holds the list loads its older rows: a load from here would take the hold over.
      loadedInGesture = true;
      return request({ kind: "hold" });
    },
    browseEarlier(operation) {
      const pending = operation !== undefined;
      dispatch({ type: "browse-earlier", operation: operation ?? ++operations, at: Date.now(), pending });
    },
    resolve(operation, key, alignment = 0.5) {
      const intent: MessageIntent = { kind: "message", key, alignment };
      dispatch({ type: "retarget", operation, intent });
    },
  };

  return {
    actions,
    visibility,
    places,
    drawnRows,
    request,

    connect(next: Driver) {
      driver = next;
    },

    /** The caller's data and callbacks of the newest draw. */
    update(next: ViewportInputs) {
      const hadOlder = inputs.history?.hasOlder ?? false;
      const dataChanged = next.rows.keys !== inputs.rows.keys;
      if (next.rows.keys[0] !== inputs.rows.keys[0]) firstKeyAtLoad = undefined;
      inputs = next;
      if (dataChanged) {
        if (next.rows.keys.length) drawn = nameRows(drawnRows(next.rows), next.rows.keys);
        resolveTarget();
        reveal();
      }
      if ((next.history?.hasOlder ?? false) !== hadOlder) dispatch({ type: "layout" });
    },

    /** The reader sees the first screen by now. */
    drawAround() {
      screensAround = 1;
      drawRows("revealed");
    },

    /** The list has placed its rows anew. */
    rowsPlaced() {
      if (!last.active) return;
      const wasRevealed = view.revealed;
      const before = visibleKeys.join();
      reveal();
      visibleKeys = findVisibleKeys();
      if (view.revealed !== wasRevealed || visibleKeys.join() !== before) publishPosition();
      loadOlder();
      resolveTarget();
    },

    /** Every state that the UI thread reports, in order. */
    report(state: ViewportState, cause: string) {
      if (!state.active) {
        visibility.publish([]);
        return;
      }
      const showsReturnToLatest =
        inputs.hasReturnToLatest && shouldShowReturnToLatest(view.showsReturnToLatest, last, state);
      if (showsReturnToLatest !== view.showsReturnToLatest) change({ showsReturnToLatest });
      last = state;
      reveal();
      if (cause === "user-drag") {
        loadedInGesture = false;
        inputs.onUserScrollStart?.();
      }
      log(cause);
      drawRows(cause);
      visibleKeys = findVisibleKeys();
      publishPosition();
      loadOlder();
      resolveTarget();
    },
  };
}
