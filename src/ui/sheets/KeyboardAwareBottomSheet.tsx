import { useContext, type Key, type ReactNode } from "react";
import {
  StyleSheet,
  useWindowDimensions,
  View,
  type DimensionValue,
  type StyleProp,
  type ViewStyle,
} from "react-native";
import { GestureDetector, usePanGesture } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { DOUBLE_TAP_MS, useHasLasted } from "@/core/shared/useHasLasted";
import { dismissKeyboard } from "@/platform/keyboard";
import { useTheme } from "@/slots/theme";
import { KeyboardLayoutOwnership } from "../keyboard/ownership";
import { ScrollArea } from "../kit/ScrollArea";
import { KeyboardSafeAreaView } from "../surface";
import { KeyboardAwareModal } from "./FeedbackModal";
import { backdropOpacity, closesOnRelease } from "./sheetGeometry";
import { useSheetMotion, type SheetMotion } from "./useSheetMotion";

export const BOTTOM_SHEET_HANDLE_HEIGHT = 24;

type SheetPanelProps = {
  /** The highest the panel may get. */
  maxHeight?: number | `${number}%`;
  maxWidth?: number;
  topCornerRadius?: number;
  panelClassName?: string;
  panelStyle?: StyleProp<ViewStyle>;
  /** Drawn behind everything in the panel. */
  panelDecoration?: ReactNode;
};

type SheetLayoutProps =
  | {
      /** As high as its content; `children` scroll between `header` and `footer`. */
      layout: "content";
      header?: ReactNode;
      footer?: ReactNode;
      /** A new key starts the scrolling content afresh. */
      contentKey?: Key;
      contentContainerClassName?: string;
    }
  | {
      /** Exactly `height` high; `children` lay themselves out. */
      layout: "workspace";
      height: number;
    }
  | {
      /** No panel: `children` fill the window and bring their own backdrop. */
      layout: "dialog";
    };

export type BottomSheetProps = SheetPanelProps &
  SheetLayoutProps & {
    visible: boolean;
    children?: ReactNode;
    onClose: () => void;
    /** Called instead of `onClose` when the user presses the back button. */
    onRequestClose?: () => void;
    onEntered?: () => void;
    onDismiss?: () => void;
    dismissEnabled?: boolean;
    avoidKeyboard?: boolean;
  };

export function KeyboardAwareBottomSheet(props: BottomSheetProps) {
  const { visible, layout, children, dismissEnabled = true, avoidKeyboard } = props;
  const { onClose, onRequestClose, onEntered, onDismiss } = props;
  const { height: windowHeight } = useWindowDimensions();
  const dialog = layout === "dialog";
  const owner = { onClose, onRequestClose, onEntered, onDismiss };
  const motion = useSheetMotion({ ...owner, visible, dialog, windowHeight, dismissEnabled });
  const { translateY } = motion;
  const dialogStyle = useAnimatedStyle(() => ({ opacity: 1 - Math.min(translateY.value / windowHeight, 1) }));

  return (
    <KeyboardAwareModal
      visible={visible || motion.mounted}
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      avoidKeyboard={avoidKeyboard ?? true}
      onRequestClose={() => motion.startClose("back")}
      onDismiss={motion.notifyDismissed}
    >
      {motion.mounted && (
        <View style={styles.fill} pointerEvents={visible ? "auto" : "none"}>
          {dialog ? (
            <Animated.View style={[styles.fill, dialogStyle]}>{children}</Animated.View>
          ) : (
            <SheetPanel {...props} motion={motion} dismissEnabled={dismissEnabled} />
          )}
        </View>
      )}
    </KeyboardAwareModal>
  );
}

function SheetPanel(props: BottomSheetProps & { motion: SheetMotion; dismissEnabled: boolean }) {
  const { motion, dismissEnabled, maxHeight = "90%", maxWidth, topCornerRadius, panelDecoration } = props;
  const { colors } = useTheme();
  const { translateY, panelHeight } = motion;
  const covered = useContext(KeyboardLayoutOwnership)?.covered;
  const backdropStyle = useAnimatedStyle(() => ({ opacity: backdropOpacity(translateY.value, panelHeight.value) }));
  const panelPosition = useAnimatedStyle(() => ({ transform: [{ translateY: translateY.value }] }));
  const corners = { borderTopLeftRadius: topCornerRadius, borderTopRightRadius: topCornerRadius };
  const height: DimensionValue = props.layout === "workspace" ? props.height : "auto";

  return (
    <>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: colors.overlay }, backdropStyle]}>
        <Backdrop enabled={dismissEnabled} onPress={() => motion.startClose("user")} />
      </Animated.View>
      <Animated.View style={[StyleSheet.absoluteFill, styles.bottom, panelPosition]} pointerEvents="box-none">
        <View
          onLayout={(event) => {
            motion.onPanelLayout(event);
            // Toasts stay above the panel, so that none covers the buttons that the user needs next.
            if (covered) covered.value = event.nativeEvent.layout.height;
          }}
          className={props.panelClassName}
          style={[
            styles.panel,
            topCornerRadius !== undefined && corners,
            props.panelStyle,
            { height, maxHeight, maxWidth },
          ]}
        >
          {panelDecoration && (
            <View style={StyleSheet.absoluteFill} pointerEvents="none">
              {panelDecoration}
            </View>
          )}
          <DragHandle motion={motion} enabled={dismissEnabled} />
          {props.layout === "content" ? (
            <KeyboardSafeAreaView edges={["bottom"]} style={styles.shrink}>
              {props.header}
              <ScrollArea
                key={props.contentKey}
                style={styles.scroll}
                contentContainerClassName={props.contentContainerClassName}
                contentContainerStyle={styles.scrolled}
              >
                {props.children}
              </ScrollArea>
              {props.footer}
            </KeyboardSafeAreaView>
          ) : (
            props.children
          )}
        </View>
      </Animated.View>
    </>
  );
}

function Backdrop({ enabled, onPress }: { enabled: boolean; onPress: () => void }) {
  const hasLasted = useHasLasted(DOUBLE_TAP_MS);
  return (
    <View
      testID="sheet-backdrop"
      onStartShouldSetResponder={() => enabled && hasLasted}
      onResponderRelease={onPress}
      style={styles.fill}
    />
  );
}

function DragHandle({ motion, enabled }: { motion: SheetMotion; enabled: boolean }) {
  const { colors } = useTheme();
  const { translateY, panelHeight, closing, startClose, settle } = motion;
  const startY = useSharedValue(0);
  const velocity = useSharedValue(0);
  const drag = usePanGesture({
    enabled,
    activeOffsetY: 4,
    failOffsetX: [-20, 20],
    maxPointers: 1,
    onActivate: () => {
      "worklet";
      startY.value = translateY.value;
      velocity.value = 0;
      scheduleOnRN(dismissKeyboard);
    },
    onUpdate: (event) => {
      "worklet";
      velocity.value = event.velocityY;
      if (!closing.value) translateY.value = Math.max(0, startY.value + event.translationY);
    },
    onDeactivate: (event) => {
      "worklet";
      if (closing.value) return;
      if (!event.canceled && closesOnRelease(translateY.value, panelHeight.value, velocity.value)) {
        scheduleOnRN(startClose, "user");
      } else {
        scheduleOnRN(settle);
      }
    },
  });
  return (
    <GestureDetector gesture={drag}>
      <View testID="sheet-handle" style={styles.handle}>
        <View style={[styles.handleBar, { backgroundColor: colors.border }]} />
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  shrink: { flexShrink: 1 },
  bottom: { justifyContent: "flex-end", alignItems: "center" },
  panel: { width: "100%", flexGrow: 0, flexShrink: 1, overflow: "hidden" },
  // It reaches into the room above, or it would cut the edge and the shadow of a card at its top.
  scroll: { flexGrow: 0, flexShrink: 1, marginTop: -8 },
  scrolled: { paddingTop: 8 },
  handle: { height: BOTTOM_SHEET_HANDLE_HEIGHT, flexShrink: 0, alignItems: "center", justifyContent: "center" },
  handleBar: { width: 38, height: 4, borderRadius: 2 },
});
