import { createDrawnRows } from "./drawnRows";
import { createRowPlaces } from "./rowPlaces";
import {
  isAtInitialPosition,
  isShort,
  keysInSight,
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

/** `loadOlder` asks the caller to add older rows. */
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
  /** Keeps the list where it is. Returns an operation, with which `resolve` and `browseEarlier` can end that. */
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
  /** Called when the component has to draw something differently. */
  onChange: (view: ViewportView) => void;
};

export type ViewportView = { revealed: boolean; showsReturnToLatest: boolean };

type Driver = { dispatch: (event: ViewportEvent) => void; isCurrentIdle: (reported: ViewportState) => boolean };

export type ViewportController = ReturnType<typeof createViewportController>;

const noRows: ViewportRows = { keys: [], indexOf: () => -1, layoutAt: () => undefined };

/** Logs at most once a second, unless the intent, the operation or the phase has changed. */
function createLog(instance: string) {
  let logged = { line: "", at: 0 };
  return ({ intent, operation, phase, offset, height, contentHeight }: ViewportState, cause: string) => {
    const line = `${intent.kind} ${operation} ${phase}`;
    const now = Date.now();
    if (line === logged.line && !cause.startsWith("ignored-") && now - logged.at < 1000) return;
    logged = { line, at: now };
    const sizes = { offset, height, contentHeight };
    console.info("[OstrelViewport]", { instance, operation, cause, intent: intent.kind, phase, ...sizes });
  };
}

/** Gives each request a number, so that late events for an earlier request can be recognized. */
function createRequests(dispatch: (event: ViewportEvent) => void) {
  let operations = 0;
  const nextOperation = () => ++operations;

  function request(intent: ViewportIntent, initial = false): number {
    const operation = nextOperation();
    dispatch({ type: "intent", intent, operation, initial, at: Date.now() });
    return operation;
  }

  const actions: ViewportActions = {
    follow: () => void request({ kind: "latest" }),
    seek: (key, alignment = 0.5, within) => void request({ kind: "message", key, alignment, within }),
    hold: () => request({ kind: "hold" }),
    browseEarlier(operation) {
      const pending = operation !== undefined;
      dispatch({ type: "browse-earlier", operation: operation ?? nextOperation(), at: Date.now(), pending });
    },
    resolve(operation, key, alignment = 0.5) {
      const intent: MessageIntent = { kind: "message", key, alignment };
      dispatch({ type: "retarget", operation, intent });
    },
  };
  return { nextOperation, request, ...actions };
}

/**
 * The part of a viewport that runs on the JavaScript thread. Reports about the list reach it late, so each of its
 * answers names the operation or the gesture that it was made for.
 */
export function createViewportController(options: Options) {
  const { follow, waitForInitialPosition, onChange } = options;
  const visibility = createVisibilityStore();
  const places = createRowPlaces();
  const drawn = createDrawnRows({ ...options, places, waits: waitForInitialPosition });
  const log = createLog(options.instance);
  let driver: Driver | undefined;
  let inputs: ViewportInputs = { rows: noRows, hasReturnToLatest: false };
  let last = createViewportState(follow);
  let view: ViewportView = { revealed: !waitForInitialPosition, showsReturnToLatest: false };
  let visibleKeys: string[] = [];
  /** Set while older rows are loading. The anchored row can be placed once there is another first row. */
  let pendingAnchor: { operation: number; firstKey: string } | undefined;
  let loadedInGesture = false;
  let firstKeyAtLoad: string | undefined;

  const dispatch = (event: ViewportEvent) => driver?.dispatch(event);
  const { nextOperation, request, ...requests } = createRequests(dispatch);
  const firstKey = () => inputs.rows.keys[0] ?? "";

  function change(next: Partial<ViewportView>) {
    view = { ...view, ...next };
    onChange(view);
  }

  function reveal() {
    if (view.revealed || !last.active) return;
    const isThere = () =>
      isAtInitialPosition(last, inputs.rows, inputs.history?.hasOlder ?? false) &&
      drawn.coversScreen(inputs.rows, last);
    if (last.interacted || isThere()) change({ revealed: true });
  }

  function drawRows(cause: string) {
    if (drawn.follow(inputs.rows, last, cause)) change({});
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
      const operation = nextOperation();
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
    // Rows are measured before the content that grows with them. Until then the list could only scroll to the old end.
    const row = rows.layoutAt(rows.indexOf(intent.key));
    if (target.exact && row && row.y + row.height > last.contentHeight + 1) return;
    if (anchor) pendingAnchor = undefined;
    if (target.offset !== last.target || target.exact !== last.exact) {
      dispatch({ type: "resolve", operation, ...target });
    }
  }

  const actions: ViewportActions = {
    ...requests,
    hold() {
      // The caller that holds the list also loads older rows. Loading them from here would end that hold.
      loadedInGesture = true;
      return requests.hold();
    },
  };

  return {
    actions,
    visibility,
    places,
    drawnRows: (rows: ViewportRows) => drawn.rangeIn(rows, last),
    request,

    connect(next: Driver) {
      driver = next;
    },

    /** Takes the caller's data and callbacks from the latest render. */
    update(next: ViewportInputs) {
      const hadOlder = inputs.history?.hasOlder ?? false;
      const dataChanged = next.rows.keys !== inputs.rows.keys;
      if (next.rows.keys[0] !== inputs.rows.keys[0]) firstKeyAtLoad = undefined;
      inputs = next;
      if (dataChanged) {
        drawn.keep(next.rows, last);
        resolveTarget();
        reveal();
      }
      if ((next.history?.hasOlder ?? false) !== hadOlder) dispatch({ type: "layout" });
    },

    /** Called once the first screen is visible: now the rows around it are drawn, too. */
    drawAround() {
      drawn.drawAround();
      drawRows("revealed");
    },

    /** Called when the list has changed the places of its rows. */
    rowsPlaced() {
      if (!last.active) return;
      const wasRevealed = view.revealed;
      const before = visibleKeys.join();
      reveal();
      visibleKeys = keysInSight(inputs.rows, places.drawnKeys(), last);
      if (view.revealed !== wasRevealed || visibleKeys.join() !== before) publishPosition();
      loadOlder();
      resolveTarget();
    },

    /** Called with every state that the UI thread reports, in order. */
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
      log(state, cause);
      drawRows(cause);
      visibleKeys = keysInSight(inputs.rows, places.drawnKeys(), last);
      publishPosition();
      loadOlder();
      resolveTarget();
    },
  };
}
