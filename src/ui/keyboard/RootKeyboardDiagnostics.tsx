import { useAnimatedReaction, useSharedValue, type SharedValue } from "react-native-reanimated";
import { useFocusedInput, useKeyboardHandlers, useKeyboardPosition } from "@/platform/keyboardMotion";
import { heightAbove, type RootKeyboard } from "./rootKeyboard";
import { useUIThreadLog } from "./useUIThreadLog";

const MOVE_STEP = 0.25;
const HEIGHT_STEP = 24;

type RootKeyboardDiagnosticsProps = {
  instanceId: number;
  root: SharedValue<RootKeyboard>;
  screenHeight: number;
  chatOwnsKeyboard: boolean;
};

/** Draws nothing. Logs how the root layout moves, with few enough records to be readable. */
export function RootKeyboardDiagnostics(props: RootKeyboardDiagnosticsProps) {
  const { instanceId, root, screenHeight, chatOwnsKeyboard } = props;
  const { offset, progress } = useKeyboardPosition();
  const focusedInput = useFocusedInput();
  const loggedProgress = useSharedValue(-1);
  const log = useUIThreadLog(instanceId);

  useKeyboardHandlers(
    {
      onMove(event) {
        "worklet";
        const atRest = event.progress === 0 || event.progress === 1;
        const isNews = loggedProgress.value < 0 || Math.abs(event.progress - loggedProgress.value) >= MOVE_STEP;
        if (chatOwnsKeyboard || !(atRest || isNews)) return;
        loggedProgress.value = event.progress;
        log("ime_move", {
          progress: event.progress,
          height: event.height,
          duration: event.duration,
          target: event.target,
          keyboardClosed: root.value.closed,
          frameHeight: root.value.frame.height,
          keyboardHeightWhenOpened: root.value.openedHeight,
        });
      },
    },
    [chatOwnsKeyboard],
  );

  useAnimatedReaction(
    () => screenHeight,
    () => {
      const { closed, openedHeight, frame } = root.value;
      log("layout_state_sync", {
        progress: progress.value,
        keyboardHeight: offset.value,
        keyboardClosed: closed,
        keyboardHasOpened: !closed,
        keyboardHeightWhenOpened: openedHeight,
        initialFrameHeight: frame.height,
        screenHeight,
      });
    },
  );

  useAnimatedReaction(
    () => root.value,
    (now, before) => {
      if (!before || now.layoutRevision === before.layoutRevision) return;
      if (now.layout.height !== before.layout.height) log("root_layout_event", { ...now.layout, screenHeight });
      const keyboard = { progress: progress.value, keyboardClosed: now.closed };
      if (now.frame === before.frame) {
        const heights = { existingFrameHeight: now.frame.height, observedHeight: now.layout.height };
        log("root_layout_ignored", { ...keyboard, ...heights, screenHeight });
      } else {
        const heights = { previousHeight: before.frame.height, capturedHeight: now.frame.height };
        log("root_frame_captured", { ...keyboard, ...heights, screenHeight });
      }
    },
  );

  const logged = useSharedValue<Record<string, unknown> | null>(null);
  useAnimatedReaction(
    () => {
      const { frame, openedHeight, closed, correction } = root.value;
      const height = closed ? frame.height : heightAbove(root.value, progress.value);
      return {
        frameHeight: frame.height,
        openedKeyboardHeight: openedHeight,
        progress: progress.value,
        keyboardClosed: closed,
        keyboardHasOpened: !closed,
        relativeKeyboardHeight: Math.max(0, openedHeight),
        occlusionCorrection: correction,
        computedHeight: frame.height === 0 ? 0 : height,
      };
    },
    (now) => {
      const before = logged.value;
      const atRest = now.progress === 0 || now.progress === 1;
      const isNews =
        !before ||
        now.frameHeight !== before.frameHeight ||
        now.openedKeyboardHeight !== before.openedKeyboardHeight ||
        now.keyboardClosed !== before.keyboardClosed ||
        now.occlusionCorrection !== before.occlusionCorrection ||
        Math.abs(now.computedHeight - Number(before.computedHeight)) >= HEIGHT_STEP;
      if (!isNews && !(atRest && now.progress !== before.progress)) return;
      logged.value = now;
      log("root_animation_state", { screenHeight, ...now });
    },
  );

  useAnimatedReaction(
    () => {
      const { absoluteX = 0, absoluteY = 0, width = 0, height = 0 } = focusedInput.value?.layout ?? {};
      return { target: focusedInput.value?.target ?? -1, absoluteX, absoluteY, width, height };
    },
    (now, before) => {
      if (JSON.stringify(now) === JSON.stringify(before)) return;
      const { layout, closed, settled, openedHeight } = root.value;
      const keyboard = { keyboardClosed: closed, keyboardAnimationSettled: settled, keyboardHeight: openedHeight };
      log("focused_input_layout", { ...now, observedLayoutHeight: layout.height, ...keyboard });
    },
  );

  return null;
}
