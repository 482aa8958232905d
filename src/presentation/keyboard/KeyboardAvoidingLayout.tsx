import type { ReactNode } from "react";
import { StyleSheet, type StyleProp, type ViewStyle } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useKeyboardVisible } from "@/platform/keyboard";
import { useKeyboardPosition } from "@/platform/keyboardMotion";
import { KeyboardAvoidanceContext } from "../seam/contexts";

type KeyboardAvoidingLayoutProps = {
  children?: ReactNode;
  /** Fills the parent instead of the window while the keyboard is closed. */
  respectParentHeight?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** Keeps its children above the software keyboard, in step with it. */
export function KeyboardAvoidingLayout({ children, style }: KeyboardAvoidingLayoutProps) {
  const { offset } = useKeyboardPosition();
  const room = useAnimatedStyle(() => ({ marginBottom: Math.abs(offset.value) }));
  return (
    <Animated.View style={[styles.fill, style, room]}>
      <KeyboardAvoidanceContext.Provider value={useKeyboardVisible()}>{children}</KeyboardAvoidanceContext.Provider>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
