/** What the viewport keeps in view. */
export type ViewportIntent =
  | { kind: "latest" }
  /** `key` is a row's key or item id; `alignment` a fraction of the readable height; `within` pixels into the row. */
  | { kind: "message"; key: string; alignment: number; within?: number }
  | { kind: "hold" };

export type MessageIntent = Extract<ViewportIntent, { kind: "message" }>;

/** Lives on the UI thread and changes only there. */
export type ViewportState = {
  active: boolean;
  /** The app isn't in the foreground. */
  suspended: boolean;
  /** The user has dragged the list at least once. */
  interacted: boolean;
  initialized: boolean;
  /** A positioning step is due. */
  dirty: boolean;
  intent: ViewportIntent;
  /** The request that set the intent. */
  operation: number;
  phase: "idle" | "drag" | "momentum";
  offset: number;
  /** Readable height: the list's frame less what the composer and the keyboard cover. */
  height: number;
  contentHeight: number;
  /**
   * The offset to which a "message" intent leads, perhaps beyond the list's limits, or the destination of a single move
   * to earlier rows.
   */
  target: number | null;
  /** The target comes from the row's own measurement. */
  exact: boolean;
  gestureAt: number;
  /** The last positioning step found the list resting at the end. */
  reachedLatest: boolean;
};

export type ViewportEvent =
  | { type: "intent"; intent: ViewportIntent; operation: number; initial: boolean; at: number }
  | { type: "layout"; height?: number; contentHeight?: number }
  | { type: "scroll"; offset: number; height: number; contentHeight: number }
  | { type: "drag"; at: number }
  | { type: "momentum" | "release" | "settled" | "dispose" }
  | { type: "resolve"; operation: number; offset: number; exact: boolean }
  | { type: "invalidate"; operation: number }
  | { type: "anchor"; gestureAt: number; previousOperation: number; operation: number; intent: ViewportIntent }
  | { type: "browse-earlier"; operation: number; at: number; pending: boolean }
  | { type: "retarget"; operation: number; intent: MessageIntent }
  | { type: "visibility"; foreground: boolean };

/** Nearer than this, the list stands at its destination. */
export const ARRIVED = 0.5;

export function createViewportState(follow: boolean): ViewportState {
  "worklet";
  return {
    active: false,
    suspended: false,
    interacted: false,
    initialized: false,
    dirty: false,
    intent: follow ? { kind: "latest" } : { kind: "hold" },
    operation: 0,
    phase: "idle",
    offset: 0,
    height: 0,
    contentHeight: 0,
    target: null,
    exact: false,
    gestureAt: 0,
    reachedLatest: false,
  };
}

/** The offset at which the end of the content rests at the bottom of the readable area. */
export function latestOffset({ height, contentHeight }: Pick<ViewportState, "height" | "contentHeight">): number {
  "worklet";
  return Math.max(0, contentHeight - height);
}

/** The same object when nothing changes. */
function merge(state: ViewportState, change: Partial<ViewportState>): ViewportState {
  "worklet";
  for (const key in change) {
    const field = key as keyof ViewportState;
    if (change[field] !== state[field]) return { ...state, ...change };
  }
  return state;
}

/** Takes in measurements, which the list may have to follow. */
function measure(state: ViewportState, event: { height?: number; contentHeight?: number }): ViewportState {
  "worklet";
  const height = event.height ?? state.height;
  const contentHeight = event.contentHeight ?? state.contentHeight;
  const initialized = state.initialized || (height > 0 && (event.contentHeight !== undefined || contentHeight > 0));
  return merge(state, { height, contentHeight, initialized });
}

function due(state: ViewportState): ViewportState {
  "worklet";
  const follows = state.intent.kind === "latest";
  if (!follows && !(state.intent.kind === "message" && state.target !== null)) return state;
  return merge(state, { dirty: true, reachedLatest: false });
}

/** Runs on the UI thread. Gives the very same state when the event changes nothing. */
export function reduceViewport(state: ViewportState, event: ViewportEvent): ViewportState {
  "worklet";
  switch (event.type) {
    case "intent":
      // The user has touched the list after the request was made, and the user's own movement wins.
      if (event.at < state.gestureAt) return state;
      return {
        ...state,
        intent: event.intent,
        operation: event.operation,
        target: null,
        exact: false,
        dirty: event.intent.kind !== "hold",
        reachedLatest: false,
      };
    case "layout":
      return due(measure(state, event));
    case "scroll": {
      const measured = measure(state, event);
      const next = merge(measured, { offset: event.offset });
      if (state.phase === "idle") {
        // While the list should be at its end but hasn't reached it, every movement makes another positioning step
        // necessary.
        const resized = next.height !== state.height || next.contentHeight !== state.contentHeight;
        return resized || (next !== state && next.intent.kind === "latest" && !next.reachedLatest) ? due(next) : next;
      }
      if (next.intent.kind === "message") return next;
      // A gesture that reaches the end makes the list follow the latest row again, and one that leaves the end stops
      // that. Rows that grow meanwhile don't change this.
      if (latestOffset(next) - next.offset <= 1) {
        return next.intent.kind === "latest" ? next : { ...next, intent: { kind: "latest" } };
      }
      return next.intent.kind === "latest" && next.offset < state.offset ? { ...next, intent: { kind: "hold" } } : next;
    }
    case "drag":
      return {
        ...state,
        phase: "drag",
        gestureAt: event.at,
        interacted: true,
        intent: { kind: "hold" },
        target: null,
        exact: false,
        dirty: false,
        reachedLatest: false,
      };
    case "momentum":
      return merge(state, { phase: "momentum" });
    case "release":
    case "settled":
      return state.phase === "idle" ? state : due({ ...state, phase: "idle" });
    case "resolve":
      if (event.operation !== state.operation || state.intent.kind !== "message") return state;
      if (event.offset === state.target && event.exact === state.exact) return state;
      return { ...state, target: event.offset, exact: event.exact, dirty: true };
    case "invalidate":
      return event.operation === state.operation ? merge(state, { target: null, exact: false }) : state;
    case "anchor":
      if (event.previousOperation !== state.operation || event.gestureAt !== state.gestureAt) return state;
      return { ...state, intent: event.intent, operation: event.operation, target: null, exact: false, dirty: false };
    case "browse-earlier":
      if (event.pending && event.operation !== state.operation) return state;
      return {
        ...state,
        intent: { kind: "hold" },
        operation: event.operation,
        target: state.offset <= ARRIVED ? 0 : Math.max(0, state.offset - state.height),
        exact: false,
        dirty: true,
        reachedLatest: false,
      };
    case "retarget":
      if (event.operation !== state.operation) return state;
      return { ...state, intent: event.intent, target: null, exact: false, dirty: true, reachedLatest: false };
    case "visibility":
      return merge(state, { suspended: !event.foreground });
    case "dispose":
      return merge(state, { active: false });
  }
}

/** The offset that the positioning loop must reach now, or null. */
export function viewportDestination(state: ViewportState): number | null {
  "worklet";
  if (!state.active || state.suspended || state.phase !== "idle" || !state.dirty || state.height <= 0) return null;
  if (state.intent.kind === "latest") return latestOffset(state);
  if (state.intent.kind === "hold" || state.target === null) return state.target;
  return Math.min(Math.max(0, state.target), latestOffset(state));
}
