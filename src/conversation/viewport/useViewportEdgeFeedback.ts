import { useMemo } from "react";
import { cancelAnimation, useAnimatedStyle, useSharedValue, withSequence, withTiming } from "react-native-reanimated";

/** A short bounce at the top edge: there are no earlier rows. */
export function useViewportEdgeFeedback() {
  const shift = useSharedValue(0);
  const feedbackStyle = useAnimatedStyle(() => ({ transform: [{ translateY: shift.value }] }));
  const { play, cancel } = useMemo(
    () => ({
      play(height: number) {
        "worklet";
        const reach = Math.min(24, height * 0.04);
        shift.value = withSequence(withTiming(reach, { duration: 120 }), withTiming(0, { duration: 200 }));
      },
      cancel() {
        "worklet";
        if (shift.value === 0) return;
        cancelAnimation(shift);
        shift.value = 0;
      },
    }),
    [shift],
  );
  return { feedbackStyle, play, cancel };
}
