import { useContext, useEffect, useMemo } from "react";
import type { ScrollViewInstance } from "react-native";
import {
  scrollTo,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedStyle,
  useSharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { appState } from "@/platform/appState";
import { KEYBOARD_GEOMETRY_DIAGNOSTICS, logKeyboardDiagnostic } from "@/ui/keyboard/keyboardDiagnostics";
import { ChatKeyboardContext } from "./chatKeyboardContext";
import { onViewportThread } from "./onViewportThread";
import { useViewportEdgeFeedback } from "./useViewportEdgeFeedback";
import type { ScrollMoment } from "./viewportScroll.types";
import {
  ARRIVED,
  createViewportState,
  reduceViewport,
  viewportDestination,
  type ViewportEvent,
  type ViewportState,
} from "./viewportState";

/** After so many frames without getting nearer the list can't be moved any further: it rests where it stands. */
const MAX_ATTEMPTS = 6;

function logCommand(instance: string, operation: number, intent: string, destination: number) {
  console.info("[OstrelViewportCommand]", { instance, operation, intent, destination });
}

/**
 * The UI thread's half of a viewport: it holds the state, takes in every event and moves the list to where the intent
 * says. `report` and `instance` must stay the same.
 */
export function useViewportDriver(
  follow: boolean,
  report: (state: ViewportState, cause: string) => void,
  instance: string,
) {
  const { bottomInset, progress, ready } = useContext(ChatKeyboardContext) ?? {};
  const state = useSharedValue(createViewportState(follow));
  const frameHeight = useSharedValue(0);
  const attempts = useSharedValue(0);
  const frameRequested = useSharedValue(false);
  const lastLogAt = useSharedValue(0);
  const lastGeometryProgress = useSharedValue(-1);
  const listRef = useAnimatedRef<ScrollViewInstance>();
  const { feedbackStyle, play, cancel } = useViewportEdgeFeedback();

  const engine = useMemo(() => {
    function isKeyboardMoving(): boolean {
      "worklet";
      return progress !== undefined && progress.value > 0 && progress.value < 1;
    }

    function readableHeight(): number {
      "worklet";
      if (ready?.value === false) return 0;
      return Math.max(0, frameHeight.value - (bottomInset?.value ?? 0));
    }

    function tell(cause: string) {
      "worklet";
      scheduleOnRN(report, state.value, cause);
    }

    /** One positioning step. */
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

    /** Moves the list at once, and again in the next frames until it has arrived: a command can come before a layout. */
    function settle() {
      "worklet";
      position();
      if (frameRequested.value || viewportDestination(state.value) === null) return;
      frameRequested.value = true;
      requestAnimationFrame(nextFrame);
    }

    /** The frame's height becomes the readable height on its way in. */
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

    function takeIn({ contentOffset, layoutMeasurement, contentSize }: ScrollMoment) {
      "worklet";
      const { height } = layoutMeasurement;
      apply({ type: "scroll", offset: contentOffset.y, height, contentHeight: contentSize.height });
    }

    function logGeometry() {
      "worklet";
      if (!KEYBOARD_GEOMETRY_DIAGNOSTICS || !progress) return;
      const now = progress.value;
      const last = lastGeometryProgress.value;
      if (now === last || (now !== 0 && now !== 1 && Math.abs(now - last) < 0.2)) return;
      lastGeometryProgress.value = now;
      const { offset, height, contentHeight } = state.value;
      const data = { instance, progress: now, offset, readableHeight: height, contentHeight };
      scheduleOnRN(logKeyboardDiagnostic, "viewport_keyboard_frame", { ...data, bottomInset: bottomInset?.value ?? 0 });
    }

    const handlers = {
      onBeginDrag(moment: ScrollMoment) {
        "worklet";
        cancel();
        takeIn(moment);
        apply({ type: "drag", at: Date.now() });
        tell("user-drag");
      },
      onScroll(moment: ScrollMoment) {
        "worklet";
        takeIn(moment);
        logGeometry();
        if (!isKeyboardMoving()) tell("native-scroll");
        settle();
      },
      onEndDrag(moment: ScrollMoment) {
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
        // The list's own moves leave the phase alone.
        if (state.value.phase !== "idle") apply({ type: "momentum" });
      },
      onMomentumEnd() {
        "worklet";
        apply({ type: "settled" });
        tell("settled");
        settle();
      },
    };

    function activate() {
      "worklet";
      state.value = { ...state.value, active: true };
      // Reports from before didn't count, and a list that is measured by now may have nothing more to tell.
      if (state.value.initialized) tell("visibility");
      settle();
    }

    function followKeyboard(rests: boolean) {
      "worklet";
      if (!state.value.active) return;
      const height = readableHeight();
      if (height !== state.value.height) {
        state.value = reduceViewport(state.value, { type: "layout", height });
        attempts.value = 0;
      }
      if (rests) tell("keyboard-layout");
      settle();
    }

    return {
      handlers,
      activate,
      followKeyboard,
      dispatch: (event: ViewportEvent) => onViewportThread(receive, event),
      isCurrentIdle: ({ operation, gestureAt }: ViewportState) => {
        const now = state.value;
        const idle = now.active && !now.suspended && now.phase === "idle";
        return idle && now.operation === operation && now.gestureAt === gestureAt;
      },
    };
  }, [
    attempts,
    bottomInset,
    cancel,
    frameHeight,
    frameRequested,
    instance,
    lastGeometryProgress,
    lastLogAt,
    listRef,
    play,
    progress,
    ready,
    report,
    state,
  ]);
  const { activate, dispatch, followKeyboard, handlers, isCurrentIdle } = engine;

  useAnimatedReaction(
    () => ({
      inset: bottomInset?.value ?? 0,
      ready: ready?.value !== false,
      frame: frameHeight.value,
      // Read here and not in a function: a reaction sees only the values that it names itself.
      moving: progress !== undefined && progress.value > 0 && progress.value < 1,
    }),
    (now, before) => {
      const changed = !before || before.moving || now.inset !== before.inset || now.ready !== before.ready;
      if (changed || now.frame !== before.frame) followKeyboard(!now.moving && changed);
    },
  );

  useEffect(() => {
    onViewportThread(activate);
    dispatch({ type: "visibility", foreground: appState.isActive() });
    const unsubscribe = appState.subscribe((foreground) => dispatch({ type: "visibility", foreground }));
    return () => {
      unsubscribe();
      dispatch({ type: "dispose" });
    };
  }, [activate, dispatch]);

  const returnToLatestStyle = useAnimatedStyle(() => ({ bottom: 10 + (bottomInset?.value ?? 0) }));
  return { listRef, handlers, dispatch, isCurrentIdle, bottomInset, feedbackStyle, returnToLatestStyle };
}
