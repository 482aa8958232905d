import { useEffect, type ReactNode } from "react";
import { View } from "react-native";
import Animated, { Easing, SlideInRight, useReducedMotion } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useTheme } from "@/slots/theme";

const SLIDE_MS = 320;

/** Slides in over the running app, and calls `onCovered` once the app is completely hidden. */
export function SlidingCover({ onCovered, children }: { onCovered: () => void; children: ReactNode }) {
  const { colors } = useTheme();
  const isStill = useReducedMotion();
  useEffect(() => {
    if (isStill) onCovered();
  }, [isStill]); // eslint-disable-line react-hooks/exhaustive-deps
  const entering = SlideInRight.duration(SLIDE_MS)
    .easing(Easing.out(Easing.cubic))
    .withCallback((finished) => {
      "worklet";
      if (finished) scheduleOnRN(onCovered);
    });
  return (
    <View accessibilityViewIsModal style={{ flex: 1 }}>
      <Animated.View entering={isStill ? undefined : entering} style={{ flex: 1, backgroundColor: colors.surface }}>
        {children}
      </Animated.View>
    </View>
  );
}
