/*
 * Slides a panel over its children, following either the `open` prop or the finger. The shared
 * value `shown`, from 0 to 1, drives both the panel's offset and the backdrop's opacity. A change
 * of `open` springs it to 0 or 1; a drag sets it directly, and the release picks a side and
 * reports a change through `onOpenChange`. The parent owns `open`, and the touch and accessibility
 * settings follow that prop, not the animation.
 */
import { useEffect, type ReactNode } from "react";
import { Pressable, StyleSheet, useWindowDimensions, View } from "react-native";
import {
  GestureDetector,
  GestureStateManager,
  PointerType,
  usePanGesture,
  type PanGestureConfig,
} from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useTranslation } from "@/core/i18n";
import { dismissKeyboard } from "@/platform/keyboard";
import { useTheme } from "@/slots/theme";
import { KeyboardSafeAreaView } from "@/ui/surface";
import { overScrolling } from "@/ui/touch/overScrolling";
import { useGuardedChange } from "@/ui/touch/TouchGuard";
import { opensOnRelease } from "./drawerRelease";

/**
 * Clamping stops the spring at its target. Past 1 the panel would move away from the left edge and
 * leave a gap there.
 */
const spring = { damping: 40, stiffness: 420, mass: 1, overshootClamping: true };

type SideDrawerProps = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Keeps a closed drawer from being pulled out. */
  locked: boolean;
  drawer: ReactNode;
  children?: ReactNode;
};

/** A panel that comes in from the left over everything else; it can be pulled out from anywhere on the screen. */
export function SideDrawer({ open, onOpenChange, locked, drawer, children }: SideDrawerProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // A window 360 wide gives 298.8; from about 393 on, the limit of 326 applies.
  const width = Math.min(useWindowDimensions().width * 0.83, 326);
  /** The visible share of the drawer. */
  const shown = useSharedValue(open ? 1 : 0);
  /** Where the current drag began: the visible share and the finger's movement at that moment. */
  const held = useSharedValue({ shown: 0, moved: 0 });
  useGuardedChange(open);

  useEffect(() => {
    shown.value = withSpring(open ? 1 : 0, spring);
  }, [open, shown]);

  // A closed drawer reacts after 24 pixels to the right, an open one after 12 to the left. Moving
  // more than 15 pixels up or down before that makes the gesture fail, which leaves vertical
  // scrolling to the content. `locked` counts only while closed, so that an open drawer can still
  // be dragged shut.
  const drag = usePanGesture(
    overScrolling<PanGestureConfig>({
      enabled: open || !locked,
      activeOffsetX: open ? -12 : 24,
      failOffsetY: [-15, 15],
      maxPointers: 1,
      onBegin: (event) => {
        "worklet";
        // Dragging with a mouse selects text instead.
        if (event.pointerType === PointerType.MOUSE) GestureStateManager.fail(event.handlerTag);
      },
      onActivate: (event) => {
        "worklet";
        // Starting from the current share lets a drag catch the drawer in mid-spring without a
        // jump, and the distance moved before activation isn't counted.
        held.value = { shown: shown.value, moved: event.translationX };
        scheduleOnRN(dismissKeyboard);
      },
      onUpdate: (event) => {
        "worklet";
        // With a width of 320, held at 0 with 24 pixels moved, a translation of 184 gives 160 /
        // 320 = 0.5.
        const position = held.value.shown + (event.translationX - held.value.moved) / width;
        shown.value = Math.min(Math.max(position, 0), 1);
      },
      onDeactivate: (event) => {
        "worklet";
        const opens = event.canceled ? open : opensOnRelease(open, shown.value, event.velocityX);
        // The spring counts in widths, so 640 pixels a second become 2 at a width of 320. It has
        // to start here, because the effect above doesn't run when the drawer falls back to the
        // side it came from.
        shown.value = withSpring(opens ? 1 : 0, { ...spring, velocity: event.velocityX / width });
        if (opens !== open) scheduleOnRN(onOpenChange, opens);
      },
    }),
  );

  const backdrop = useAnimatedStyle(() => ({ opacity: shown.value }));
  const panel = useAnimatedStyle(() => ({
    transform: [{ translateX: (shown.value - 1) * width }],
    // Otherwise the browser could still focus buttons of the closed drawer.
    visibility: shown.value > 0 ? "visible" : "hidden",
  }));
  return (
    <GestureDetector gesture={drag}>
      <View style={[styles.fill, styles.clipped]}>
        <View style={styles.fill} aria-hidden={open} importantForAccessibility={open ? "no-hide-descendants" : "auto"}>
          {children}
        </View>
        <Animated.View
          pointerEvents={open ? "auto" : "none"}
          style={[StyleSheet.absoluteFill, { backgroundColor: colors.overlay }, backdrop]}
        >
          {open && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={t("common.close")}
              onPress={() => onOpenChange(false)}
              style={StyleSheet.absoluteFill}
            />
          )}
        </Animated.View>
        <Animated.View
          aria-hidden={!open}
          importantForAccessibility={open ? "auto" : "no-hide-descendants"}
          style={[styles.panel, { width, backgroundColor: colors.surface }, panel]}
        >
          <KeyboardSafeAreaView edges={["top", "bottom", "left"]} style={styles.fill}>
            {drawer}
          </KeyboardSafeAreaView>
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Hides the closed drawer, which lies beyond the left edge.
  clipped: { overflow: "hidden" },
  panel: { position: "absolute", top: 0, bottom: 0, left: 0 },
});
