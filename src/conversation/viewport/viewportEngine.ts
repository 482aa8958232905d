import type { ScrollViewInstance } from "react-native";
import { makeMutable, scrollTo, type AnimatedRef, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { isPartlyOpen } from "@/conversation/keyboard/chatKeyboardGeometry";
import { KEYBOARD_GEOMETRY_DIAGNOSTICS, logKeyboardDiagnostic } from "@/ui/keyboard/keyboardDiagnostics";
import { onViewportThread } from "./onViewportThread";
import type { ScrollHandlers, ScrollMoment } from "./viewportScroll.types";
import {
  ARRIVED,
  createViewportState,
  reduceViewport,
  viewportDestination,
  type ViewportEvent,
  type ViewportState,
} from "./viewportState";

// Functions marked "worklet" run on the UI thread. They can only use what is declared above them.

/** After this many tries the list is taken to be at its limit, and stays where it is. */
const MAX_ATTEMPTS = 6;

export const createEngineMemory = (follow: boolean) => ({
  state: makeMutable(createViewportState(follow)),
  /** The list's own height, whatever covers it. */
  frameHeight: makeMutable(0),
  attempts: makeMutable(0),
  frameRequested: makeMutable(false),
  lastLogAt: makeMutable(0),
  lastGeometryProgress: makeMutable(-1),
});

/** How much of the list the composer and the keyboard cover; absent where no keyboard moves the list. */
type Covering = { bottomInset?: SharedValue<number>; progress?: SharedValue<number>; ready?: SharedValue<boolean> };

type EngineParts = Covering & {
  instance: string;
  memory: ReturnType<typeof createEngineMemory>;
  listRef: AnimatedRef<ScrollViewInstance>;
  /** A short bounce at the top edge. */
  play: (height: number) => void;
  cancel: () => void;
  report: (state: ViewportState, cause: string) => void;
};

function readCovering({ bottomInset, progress, ready }: Covering, frameHeight: SharedValue<number>) {
  return {
    isKeyboardMoving(): boolean {
      "worklet";
      return progress !== undefined && isPartlyOpen(progress.value);
    },
    readableHeight(): number {
      "worklet";
      if (ready?.value === false) return 0;
      return Math.max(0, frameHeight.value - (bottomInset?.value ?? 0));
    },
  };
}

function logCommand(instance: string, operation: number, intent: string, destination: number) {
  console.info("[OstrelViewportCommand]", { instance, operation, intent, destination });
}

/**
 * Returns a function that moves the list at once, and again in the next frames until it has arrived: a command to
 * scroll can come before the layout that it needs.
 */
function createPositioning(parts: EngineParts, isKeyboardMoving: () => boolean, tell: (cause: string) => void) {
  const { instance, listRef, play, cancel } = parts;
  const { state, attempts, frameRequested, lastLogAt } = parts.memory;

  function position() {
    "worklet";
    const current = state.value;
    const destination = viewportDestination(current);
    if (destination === null) return;
    const { offset, operation } = current;
    const intent = current.intent.kind;

    if (intent === "hold") {
      state.value = { ...current, dirty: false, target: null };
      if (destination === 0 && offset <= ARRIVED) {
        play(current.height);
        scheduleOnRN(logCommand, instance, operation, "top-edge", 0);
        return;
      }
    }
    cancel();
    if (Math.abs(destination - offset) < ARRIVED || attempts.value >= MAX_ATTEMPTS) {
      state.value = { ...state.value, dirty: false, reachedLatest: intent === "latest" };
      if (!isKeyboardMoving()) tell("position-ready");
      return;
    }
    attempts.value += 1;
    scrollTo(listRef, 0, destination, intent === "hold");
    const now = Date.now();
    if (intent === "latest" && now - lastLogAt.value <= 1000) return;
    lastLogAt.value = now;
    scheduleOnRN(logCommand, instance, operation, intent, destination);
  }

  function nextFrame() {
    "worklet";
    frameRequested.value = false;
    position();
    if (viewportDestination(state.value) === null) return;
    frameRequested.value = true;
    requestAnimationFrame(nextFrame);
  }

  return function settle() {
    "worklet";
    position();
    if (frameRequested.value || viewportDestination(state.value) === null) return;
    frameRequested.value = true;
    requestAnimationFrame(nextFrame);
  };
}

/** Logs how the keyboard moves the list, but only while keyboard diagnostics are switched on. */
function createGeometryLog({ instance, memory, progress, bottomInset }: EngineParts) {
  const { state, lastGeometryProgress } = memory;
  return function logGeometry() {
    "worklet";
    if (!KEYBOARD_GEOMETRY_DIAGNOSTICS || !progress) return;
    const now = progress.value;
    const last = lastGeometryProgress.value;
    if (now === last || (now !== 0 && now !== 1 && Math.abs(now - last) < 0.2)) return;
    lastGeometryProgress.value = now;
    const { offset, height, contentHeight } = state.value;
    const data = { instance, progress: now, offset, readableHeight: height, contentHeight };
    scheduleOnRN(logKeyboardDiagnostic, "viewport_keyboard_frame", { ...data, bottomInset: bottomInset?.value ?? 0 });
  };
}

/** Holds the state of a viewport, takes in every event, and moves the list to where the intent says. */
export function createViewportEngine(parts: EngineParts) {
  const { cancel, report } = parts;
  const { state, frameHeight, attempts } = parts.memory;
  const { isKeyboardMoving, readableHeight } = readCovering(parts, frameHeight);
  const logGeometry = createGeometryLog(parts);

  function tell(cause: string) {
    "worklet";
    scheduleOnRN(report, state.value, cause);
  }

  const settle = createPositioning(parts, isKeyboardMoving, tell);

  /** Applies an event to the state. Events carry the height of the frame, which is replaced by the readable height. */
  function apply(event: ViewportEvent) {
    "worklet";
    let taken = event;
    if ((event.type === "layout" || event.type === "scroll") && event.height !== undefined) {
      frameHeight.value = event.height;
      taken = { ...event, height: readableHeight() };
    }
    const next = reduceViewport(state.value, taken);
    if (next === state.value) return;
    state.value = next;
    attempts.value = 0;
  }

  function receive(event: ViewportEvent) {
    "worklet";
    const previous = state.value;
    apply(event);
    const next = state.value;
    const keepsFeedback =
      next.active &&
      !next.suspended &&
      next.phase === "idle" &&
      next.intent.kind === "hold" &&
      (next.operation === previous.operation || event.type === "browse-earlier");
    if (!keepsFeedback) cancel();
    if (next !== previous) tell(event.type);
    else if (event.type === "retarget" || (event.type === "intent" && !event.initial)) tell(`ignored-${event.type}`);
    settle();
  }

  function activate() {
    "worklet";
    state.value = { ...state.value, active: true };
    // The controller has ignored all reports so far, and a list that is already measured may never send another one.
    if (state.value.initialized) tell("visibility");
    settle();
  }

  function takeIn({ contentOffset, layoutMeasurement, contentSize }: ScrollMoment) {
    "worklet";
    const { height } = layoutMeasurement;
    apply({ type: "scroll", offset: contentOffset.y, height, contentHeight: contentSize.height });
  }

  const handlers: ScrollHandlers = {
    onBeginDrag(moment) {
      "worklet";
      cancel();
      takeIn(moment);
      apply({ type: "drag", at: Date.now() });
      tell("user-drag");
    },
    onScroll(moment) {
      "worklet";
      takeIn(moment);
      logGeometry();
      if (!isKeyboardMoving()) tell("native-scroll");
      settle();
    },
    onEndDrag(moment) {
      "worklet";
      if (state.value.phase !== "drag") return;
      takeIn(moment);
      const { targetContentOffset: target, contentOffset, velocity } = moment;
      const flings = target ? Math.abs(target.y - contentOffset.y) >= ARRIVED : (velocity?.y ?? 0) !== 0;
      apply({ type: flings ? "momentum" : "release" });
      tell("release");
      settle();
    },
    onMomentumBegin() {
      "worklet";
      // Movements that the list makes by itself don't change the phase.
      if (state.value.phase !== "idle") apply({ type: "momentum" });
    },
    onMomentumEnd() {
      "worklet";
      apply({ type: "settled" });
      tell("settled");
      settle();
    },
  };

  return {
    handlers,
    activate: () => onViewportThread(activate),
    dispatch: (event: ViewportEvent) => onViewportThread(receive, event),
    isCurrentIdle: ({ operation, gestureAt }: ViewportState) => {
      const now = state.value;
      const idle = now.active && !now.suspended && now.phase === "idle";
      return idle && now.operation === operation && now.gestureAt === gestureAt;
    },

    followKeyboard(rests: boolean) {
      "worklet";
      if (!state.value.active) return;
      const height = readableHeight();
      if (height !== state.value.height) {
        state.value = reduceViewport(state.value, { type: "layout", height });
        attempts.value = 0;
      }
      if (rests) tell("keyboard-layout");
      settle();
    },
  };
}
