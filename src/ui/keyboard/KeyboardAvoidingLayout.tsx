import { useState, type ReactNode } from "react";
import { StyleSheet, useWindowDimensions, type StyleProp, type ViewStyle } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useKeyboardVisible } from "@/platform/keyboard";
import { useKeyboardPosition } from "@/platform/keyboardMotion";
import { KeyboardAvoidanceContext } from "@/slots/seam/contexts";
import { KEYBOARD_GEOMETRY_DIAGNOSTICS } from "./keyboardDiagnostics";
import { KeyboardLayoutOwnership, useKeyboardLayoutOwnership } from "./ownership";
import { correctedHeight } from "./rootKeyboard";
import { RootKeyboardDiagnostics } from "./RootKeyboardDiagnostics";
import { useOcclusionCheck } from "./useOcclusionCheck";
import { useRootKeyboard } from "./useRootKeyboard";

type KeyboardAvoidingLayoutProps = {
  children?: ReactNode;
  /** Fills the parent instead of the window while the keyboard is closed. */
  respectParentHeight?: boolean;
  style?: StyleProp<ViewStyle>;
};

let instances = 0;

/**
 * Always ends at the keyboard's upper edge, also while the keyboard is moving. A conversation screen inside may take
 * the keyboard over and move its own composer instead; the layout then stays as high as its parent.
 */
export function KeyboardAvoidingLayout({ children, respectParentHeight = false, style }: KeyboardAvoidingLayoutProps) {
  const [instanceId] = useState(() => instances++);
  const { height: screenHeight } = useWindowDimensions();
  const { ownership, chatOwnsKeyboard } = useKeyboardLayoutOwnership();
  const { progress } = useKeyboardPosition();
  const keyboardVisible = useKeyboardVisible();
  const { root, onLayout } = useRootKeyboard({ instanceId, screenHeight, chatOwnsKeyboard });
  const view = useOcclusionCheck({ root, instanceId, screenHeight, chatOwnsKeyboard });

  const room = useAnimatedStyle(() => {
    const { frame, closed } = root.value;
    if (chatOwnsKeyboard || frame.height === 0 || (closed && respectParentHeight)) return fill;
    const height = closed ? screenHeight : correctedHeight(root.value, progress.value);
    return { flexGrow: 0, flexShrink: 0, flexBasis: height };
  });

  return (
    <KeyboardLayoutOwnership.Provider value={ownership}>
      <Animated.View ref={view} onLayout={onLayout} style={[styles.fill, style, room]}>
        <KeyboardAvoidanceContext.Provider value={keyboardVisible && !chatOwnsKeyboard}>
          {children}
        </KeyboardAvoidanceContext.Provider>
        {KEYBOARD_GEOMETRY_DIAGNOSTICS && (
          <RootKeyboardDiagnostics
            instanceId={instanceId}
            root={root}
            screenHeight={screenHeight}
            chatOwnsKeyboard={chatOwnsKeyboard}
          />
        )}
      </Animated.View>
    </KeyboardLayoutOwnership.Provider>
  );
}

const fill = { flexGrow: 1, flexShrink: 1, flexBasis: 0 };
const styles = StyleSheet.create({ fill });
