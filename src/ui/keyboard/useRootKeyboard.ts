import { useCallback, useLayoutEffect, useRef } from "react";
import type { HostInstance, LayoutChangeEvent } from "react-native";
import { useAnimatedReaction, useFrameCallback, useSharedValue } from "react-native-reanimated";
import { scheduleOnRN, scheduleOnUI } from "react-native-worklets";
import { measureInWindow } from "@/platform/keyboard";
import type { WindowFrame } from "@/platform/keyboard.types";
import { useFocusedInput, useKeyboardHandlers, useKeyboardPosition } from "@/platform/keyboardMotion";
import { logKeyboardDiagnostic } from "./keyboardDiagnostics";
import {
  avoidingHeight,
  checkFrame,
  closedRootKeyboard,
  examine,
  heightAbove,
  isCurrentCheck,
  keyboardEnded,
  keyboardStarted,
  laidOut,
  synchronised,
  takenOver,
  wantsCheck,
} from "./rootKeyboard";
import { useUIThreadLog } from "./useUIThreadLog";

type CheckRequest = { target: number; checkAttempt: number; cycle: number; layoutRevision: number };

type RootKeyboardProps = { instanceId: number; screenHeight: number; chatOwnsKeyboard: boolean };

/** Follows the keyboard for the root layout, and makes sure once per movement that the focused input lies free. */
export function useRootKeyboard({ instanceId, screenHeight, chatOwnsKeyboard }: RootKeyboardProps) {
  const { offset, progress } = useKeyboardPosition();
  const focusedInput = useFocusedInput();
  const root = useSharedValue(closedRootKeyboard);
  const view = useRef<HostInstance>(null);

  const log = useUIThreadLog(instanceId);

  useKeyboardHandlers(
    {
      onStart(event) {
        "worklet";
        if (chatOwnsKeyboard) return;
        const previous = root.value;
        root.value = keyboardStarted(previous, event.height);
        log("ime_start", {
          progress: event.progress,
          height: event.height,
          duration: event.duration,
          target: event.target,
          previousClosed: previous.closed,
          previousFrameHeight: previous.frame.height,
          previousKeyboardHeight: previous.openedHeight,
          nextClosed: root.value.closed,
          nextFrameHeight: root.value.frame.height,
          nextKeyboardHeight: root.value.openedHeight,
        });
      },
      onEnd(event) {
        "worklet";
        if (chatOwnsKeyboard) return;
        const previous = root.value;
        root.value = keyboardEnded(previous, event.height, Math.abs(offset.value));
        log("ime_end", {
          progress: event.progress,
          height: event.height,
          duration: event.duration,
          target: event.target,
          previousClosed: previous.closed,
          previousFrameHeight: previous.frame.height,
          nextClosed: root.value.closed,
          nextFrameHeight: root.value.frame.height,
          nextKeyboardHeight: root.value.openedHeight,
          nextKeyboardHasOpened: !root.value.closed,
          nextKeyboardAnimationSettled: root.value.settled,
        });
      },
    },
    [chatOwnsKeyboard],
  );

  useLayoutEffect(() => {
    scheduleOnUI(() => {
      "worklet";
      root.value = synchronised(root.value, Math.abs(offset.value), progress.value);
    });
  }, [offset, progress, root, screenHeight]);

  useLayoutEffect(() => {
    if (!chatOwnsKeyboard) return;
    return () =>
      scheduleOnUI(() => {
        "worklet";
        // Else an input could stay hidden until the keyboard moves again.
        root.value = takenOver(root.value, Math.abs(offset.value), progress.value);
      });
  }, [chatOwnsKeyboard, offset, progress, root]);

  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      const { x, y, width, height } = nativeEvent.layout;
      scheduleOnUI(() => {
        "worklet";
        root.value = laidOut(root.value, { x, y, width, height }, screenHeight);
      });
    },
    [root, screenHeight],
  );

  const skipCheck = useCallback(
    (request: CheckRequest, reason: string, data: object) => {
      const { target, checkAttempt, cycle } = request;
      logKeyboardDiagnostic("keyboard_occlusion_skipped", {
        instanceId,
        reason,
        target,
        checkAttempt,
        ...data,
        screenHeight,
      });
      scheduleOnUI(() => {
        "worklet";
        if (root.value.cycle === cycle) root.value = { ...root.value, check: "over" };
      });
    },
    [instanceId, root, screenHeight],
  );

  const applyMeasurement = useCallback(
    (request: CheckRequest, rootFrame: WindowFrame, inputFrame: WindowFrame) => {
      "worklet";
      const { target, checkAttempt, cycle, layoutRevision } = request;
      const previous = root.value;
      // The keyboard, the layout or the focus has moved on since the question.
      if (!isCurrentCheck(previous, cycle, layoutRevision) || focusedInput.value?.target !== target) return;
      const { keyboardTop, inputBottom, expectedHeight, inputInsideRoot, overlap, correction } = examine(
        previous,
        target,
        rootFrame,
        inputFrame,
      );
      const measured = {
        rootY: rootFrame.y,
        rootHeight: rootFrame.height,
        closedRootHeight: previous.frame.height,
      };
      const geometry = {
        ...measured,
        inputY: inputFrame.y,
        inputHeight: inputFrame.height,
        keyboardTop,
        inputBottom,
      };
      if (previous.frame.height <= 0 || overlap === null) {
        root.value = { ...previous, check: "over" };
        const [reason, known] =
          previous.frame.height <= 0
            ? ["closed_root_measurement_unavailable", measured]
            : ["focused_input_measurement_invalid", geometry];
        log("keyboard_occlusion_skipped", { reason, target, checkAttempt, ...known, screenHeight });
        return;
      }
      const keyboardHeight = previous.openedHeight;
      log("keyboard_occlusion_check", {
        target,
        checkAttempt,
        ...geometry,
        overlap,
        correction: previous.correction,
        progress: progress.value,
        keyboardHeight,
        screenHeight,
      });
      root.value = { ...previous, correction, check: "over" };
      log("keyboard_occlusion_applied", {
        target,
        overlap,
        previousCorrection: previous.correction,
        correction,
        expectedHeight,
        inputInsideRoot,
        checkAttempt,
        ...geometry,
        progress: progress.value,
        screenHeight,
      });
    },
    [focusedInput, log, progress, root, screenHeight],
  );

  const requestFocusedInputMeasurement = useCallback(
    async (request: CheckRequest) => {
      if (!view.current) return skipCheck(request, "focused_input_measurement_unavailable", { rootTag: null });
      const rootFrame = await measureInWindow(view.current);
      const inputFrame = rootFrame && (await measureInWindow(request.target));
      if (isUsable(rootFrame) && rootFrame.height > 0 && isUsable(inputFrame) && inputFrame.height >= 0) {
        scheduleOnUI(applyMeasurement, request, rootFrame, inputFrame);
        return;
      }
      skipCheck(request, "focused_input_measurement_invalid", {
        rootY: rootFrame?.y,
        rootHeight: rootFrame?.height,
        inputY: inputFrame?.y,
        inputHeight: inputFrame?.height,
      });
    },
    [applyMeasurement, skipCheck],
  );

  const check = useFrameCallback(
    useCallback(() => {
      "worklet";
      if (!wantsCheck(root.value)) return;
      const target = focusedInput.value?.target ?? -1;
      const { root: next, step } = checkFrame(root.value, progress.value, target >= 0);
      root.value = next;
      if (step === "counting") return;
      const { checkAttempts: checkAttempt, cycle, layoutRevision, frame, openedHeight } = next;
      if (step === "measure") {
        scheduleOnRN(requestFocusedInputMeasurement, { target, checkAttempt, cycle, layoutRevision });
        return;
      }
      const keyboardTop = frame.y + frame.height - openedHeight;
      const moment = { progress: progress.value, keyboardHeight: openedHeight, screenHeight };
      const observedLayoutHeight = next.layout.height;
      if (step === "no input") {
        const reason = "focused_input_geometry_unavailable";
        const known = { checkAttempt, target, keyboardTop, observedLayoutHeight };
        log("keyboard_occlusion_skipped", { reason, ...known, ...moment });
        return;
      }
      const deferred = step === "deferred";
      log(deferred ? "keyboard_occlusion_deferred" : "keyboard_occlusion_skipped", {
        reason: deferred ? "native_layout_pending" : "layout_already_avoids_keyboard",
        checkAttempt,
        observedLayoutHeight,
        computedLayoutHeight: heightAbove(next, progress.value),
        expectedKeyboardAvoidingHeight: avoidingHeight(next),
        keyboardTop,
        ...moment,
      });
    }, [focusedInput, log, progress, requestFocusedInputMeasurement, root, screenHeight]),
    false,
  );
  const setOcclusionCheckActive = useCallback((active: boolean) => check.setActive(active), [check]);
  useAnimatedReaction(
    () => !chatOwnsKeyboard && wantsCheck(root.value),
    (wanted, previously) => {
      if (wanted !== previously) scheduleOnRN(setOcclusionCheckActive, wanted);
    },
  );

  return { root, view, onLayout };
}

function isUsable(frame: WindowFrame | undefined): frame is WindowFrame {
  return frame !== undefined && Number.isFinite(frame.y) && Number.isFinite(frame.height);
}
