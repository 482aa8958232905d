import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { LayoutChangeEvent } from "react-native";
import {
  cancelAnimation,
  Easing,
  useSharedValue,
  withTiming,
  type SharedValue,
  type WithTimingConfig,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { dismissKeyboard } from "@/platform/keyboard";

const enterMotion: WithTimingConfig = { duration: 240, easing: Easing.bezier(0.16, 1, 0.3, 1) };
const settleMotion: WithTimingConfig = { duration: 150, easing: Easing.bezier(0.16, 1, 0.3, 1) };
const exitMotion: WithTimingConfig = { duration: 180, easing: Easing.in(Easing.quad) };

type SheetMotionProps = {
  visible: boolean;
  dialog: boolean;
  windowHeight: number;
  dismissEnabled: boolean;
  onClose: () => void;
  onRequestClose?: () => void;
  onEntered?: () => void;
  onDismiss?: () => void;
};

type CloseReason = "owner" | "user" | "back";

export type SheetMotion = {
  mounted: boolean;
  /** How far the panel is pushed down from its resting place. */
  translateY: SharedValue<number>;
  panelHeight: SharedValue<number>;
  /** The UI thread's copy: a panel on its way out can't be dragged. */
  closing: SharedValue<boolean>;
  startClose: (reason: CloseReason) => void;
  settle: () => void;
  onPanelLayout: (event: LayoutChangeEvent) => void;
  notifyDismissed: () => void;
};

/** The life of one sheet: in from below, out again, and back when its owner refuses the close or reopens it meanwhile. */
export function useSheetMotion(props: SheetMotionProps): SheetMotion {
  const { visible, dialog, windowHeight } = props;
  const [mounted, setMounted] = useState(visible);
  const translateY = useSharedValue(windowHeight);
  const panelHeight = useSharedValue(0);
  const closing = useSharedValue(false);
  // Callbacks need the current state before the next render.
  const state = useRef({
    mounted: visible,
    /** The sheet slides in after the panel's first layout, which tells how far it has to move. */
    needsEnter: visible,
    closing: false,
    /** Whether the owner still has to be told that the sheet has gone: once for each time it was shown. */
    wasShown: visible,
  });
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });

  const setClosing = useCallback(
    (next: boolean) => {
      state.current.closing = next;
      closing.value = next;
    },
    [closing],
  );
  const mount = useCallback((next: boolean) => {
    state.current.mounted = next;
    setMounted(next);
  }, []);
  const settle = useCallback(() => {
    translateY.value = withTiming(0, settleMotion);
  }, [translateY]);

  const finishClose = useCallback(() => {
    setClosing(false);
    if (latest.current.visible) settle();
    else mount(false);
  }, [setClosing, settle, mount]);

  const startClose = useCallback(
    (reason: CloseReason) => {
      if (state.current.closing) return;
      const { dismissEnabled, onClose, onRequestClose, dialog: fades, windowHeight: below } = latest.current;
      if (reason !== "owner" && !dismissEnabled) return settle();
      setClosing(true);
      // Without this, a sheet hidden before its first layout would slide in after all, unseen, and swallow every touch.
      state.current.needsEnter = false;
      dismissKeyboard();
      if (reason === "back") (onRequestClose ?? onClose)();
      else if (reason === "user") onClose();
      const end = fades ? below : panelHeight.value || below;
      translateY.value = withTiming(end, exitMotion, (finished) => {
        "worklet";
        if (finished) scheduleOnRN(finishClose);
      });
    },
    [finishClose, panelHeight, setClosing, settle, translateY],
  );

  const notifyEntered = useCallback(() => {
    if (latest.current.visible && !state.current.closing) latest.current.onEntered?.();
  }, []);

  const notifyDismissed = useCallback(() => {
    if (state.current.mounted || latest.current.visible || !state.current.wasShown) return;
    state.current.wasShown = false;
    latest.current.onDismiss?.();
  }, []);

  const onPanelLayout = useCallback(
    (event: LayoutChangeEvent) => {
      const { height } = event.nativeEvent.layout;
      panelHeight.value = height;
      if (!state.current.needsEnter || state.current.closing) return;
      state.current.needsEnter = false;
      cancelAnimation(translateY);
      translateY.value = height;
      translateY.value = withTiming(0, enterMotion, (finished) => {
        "worklet";
        if (finished) scheduleOnRN(notifyEntered);
      });
    },
    [notifyEntered, panelHeight, translateY],
  );

  useLayoutEffect(() => {
    const sheet = state.current;
    if (visible && !sheet.mounted) {
      sheet.needsEnter = true;
      sheet.wasShown = true;
      setClosing(false);
      translateY.value = latest.current.windowHeight;
      mount(true);
    } else if (visible && sheet.closing) {
      setClosing(false);
      cancelAnimation(translateY);
      settle();
    } else if (!visible && sheet.mounted) {
      startClose("owner");
    }
  }, [visible, mount, setClosing, settle, startClose, translateY]);

  useLayoutEffect(() => {
    if (!dialog || !visible) return;
    // A dialog has no panel whose layout could start an animation: it is there at once.
    state.current.needsEnter = false;
    cancelAnimation(translateY);
    translateY.value = 0;
  }, [dialog, visible, translateY]);

  useEffect(() => {
    if (!mounted) notifyDismissed();
  }, [mounted, notifyDismissed]);

  return { mounted, translateY, panelHeight, closing, startClose, settle, onPanelLayout, notifyDismissed };
}
