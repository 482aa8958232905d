import { useContext, useEffect, useMemo, useState } from "react";
import type { ScrollViewInstance } from "react-native";
import { useAnimatedReaction, useAnimatedRef, useAnimatedStyle } from "react-native-reanimated";
import { isPartlyOpen } from "@/conversation/keyboard/chatKeyboardGeometry";
import { appState } from "@/platform/appState";
import { ChatKeyboardContext } from "./chatKeyboardContext";
import { useViewportEdgeFeedback } from "./useViewportEdgeFeedback";
import { createEngineMemory, createViewportEngine } from "./viewportEngine";
import type { ViewportState } from "./viewportState";

/** The UI thread's half of a viewport. `report` and `instance` must stay the same. */
export function useViewportDriver(
  follow: boolean,
  report: (state: ViewportState, cause: string) => void,
  instance: string,
) {
  const { bottomInset, progress, ready } = useContext(ChatKeyboardContext) ?? {};
  const [memory] = useState(() => createEngineMemory(follow));
  const listRef = useAnimatedRef<ScrollViewInstance>();
  const { feedbackStyle, play, cancel } = useViewportEdgeFeedback();
  const engine = useMemo(
    () => createViewportEngine({ instance, memory, listRef, play, cancel, report, bottomInset, progress, ready }),
    [instance, memory, listRef, play, cancel, report, bottomInset, progress, ready],
  );
  const { activate, dispatch, followKeyboard, handlers, isCurrentIdle } = engine;

  const { frameHeight } = memory;
  useAnimatedReaction(
    () => ({
      inset: bottomInset?.value ?? 0,
      ready: ready?.value !== false,
      frame: frameHeight.value,
      // This must be read here and not in a function: a reaction only follows the values that it names itself.
      moving: progress !== undefined && isPartlyOpen(progress.value),
    }),
    (now, before) => {
      const changed = !before || before.moving || now.inset !== before.inset || now.ready !== before.ready;
      if (changed || now.frame !== before.frame) followKeyboard(!now.moving && changed);
    },
  );

  useEffect(() => {
    activate();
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
