/*
 * Watches the shared root state and, once the keyboard has settled, finds out whether the focused
 * input is hidden. A reaction switches a frame callback on while a check is wanted; the callback
 * counts frames and attempts on the UI thread until the layout has caught up or a measurement is
 * due. The measurement runs on the React Native thread, and its result goes back to the UI thread,
 * where the correction is written into the root state. As the keyboard can move during that round
 * trip, the request carries the cycle and layout revision that it was made for.
 */
import { useCallback, useRef } from "react";
import type { HostInstance } from "react-native";
import { useAnimatedReaction, useFrameCallback, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN, scheduleOnUI } from "react-native-worklets";
import { measureInWindow } from "@/platform/keyboard";
import type { WindowFrame } from "@/platform/keyboard.types";
import { useFocusedInput, useKeyboardPosition } from "@/platform/keyboardMotion";
import { logKeyboardDiagnostic } from "./keyboardDiagnostics";
import {
  avoidingHeight,
  checkFrame,
  examine,
  heightAbove,
  isCurrentCheck,
  wantsCheck,
  type RootKeyboard,
} from "./rootKeyboard";
import type { RootKeyboardProps } from "./useRootKeyboard";
import { useUIThreadLog } from "./useUIThreadLog";

/**
 * A snapshot taken on the UI thread. The cycle and revision are compared with the state when the
 * answer arrives; the attempt number is only logged.
 */
type CheckRequest = { target: number; checkAttempt: number; cycle: number; layoutRevision: number };

type OcclusionCheckProps = RootKeyboardProps & { root: SharedValue<RootKeyboard> };

/**
 * Checks, once per movement of the keyboard, that it doesn't hide the focused input. Returns the ref for the root's
 * view.
 */
export function useOcclusionCheck({ root, instanceId, screenHeight, chatOwnsKeyboard }: OcclusionCheckProps) {
  const { progress } = useKeyboardPosition();
  const focusedInput = useFocusedInput();
  const view = useRef<HostInstance>(null);
  const log = useUIThreadLog(instanceId);

  // Ends the check from the React Native thread when there is nothing to measure or the result
  // can't be used.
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
        // If the keyboard has started another movement meanwhile, that movement's own check must
        // stay untouched.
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
      // The keyboard, the layout or the focus has changed since this check was requested.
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
      // Without a closed height the keyboard's edge can't be derived, so that case comes first and
      // logs only the measured frames, without the values computed from it.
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
      // The correction and the end of the check are written together. A correction of 0 also
      // replaces an earlier one, so an input that now lies free gives the root its height back.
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
      // The input is measured only after the root has given a frame; both are in window
      // coordinates, which makes them comparable.
      const inputFrame = rootFrame && (await measureInWindow(request.target));
      // A root of height 0 is refused, since nothing could lie inside it, but an input of height 0
      // is accepted.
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
      // Switching the callback off goes through the other thread, so some frames can still arrive
      // after the check has moved on.
      if (!wantsCheck(root.value)) return;
      // -1 stands for no focused input and makes the check end with "no input" once it can't be
      // deferred any longer.
      const target = focusedInput.value?.target ?? -1;
      const { root: next, step } = checkFrame(root.value, progress.value, target >= 0);
      // Stored before the measurement is requested: the state is then "measuring", so the
      // following frames don't request it again.
      root.value = next;
      if (step === "counting") return;
      const { checkAttempts: checkAttempt, cycle, layoutRevision, frame, openedHeight } = next;
      if (step === "measure") {
        scheduleOnRN(requestFocusedInputMeasurement, { target, checkAttempt, cycle, layoutRevision });
        return;
      }
      // For the log only, and based on the root's laid out position; the decision in `examine`
      // uses the position measured in the window.
      const keyboardTop = frame.y + frame.height - openedHeight;
      const moment = { progress: progress.value, keyboardHeight: openedHeight, screenHeight };
      const observedLayoutHeight = next.layout.height;
      if (step === "no input") {
        const reason = "focused_input_geometry_unavailable";
        const known = { checkAttempt, target, keyboardTop, observedLayoutHeight };
        log("keyboard_occlusion_skipped", { reason, ...known, ...moment });
        return;
      }
      // A deferred attempt leaves the check waiting and the frames go on, whereas a layout that
      // already avoids the keyboard has ended it.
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
  // Keeps the frame callback from running all the time. While a conversation owns the keyboard it
  // stays off, even if the root state wants a check.
  useAnimatedReaction(
    () => !chatOwnsKeyboard && wantsCheck(root.value),
    (wanted, previously) => {
      if (wanted !== previously) scheduleOnRN(setOcclusionCheckActive, wanted);
    },
  );

  // Has to be attached to the root's view, because without it each requested measurement is
  // skipped.
  return view;
}

/**
 * Only the vertical values are tested, as the horizontal ones play no part in the check.
 */
function isUsable(frame: WindowFrame | undefined): frame is WindowFrame {
  return frame !== undefined && Number.isFinite(frame.y) && Number.isFinite(frame.height);
}
