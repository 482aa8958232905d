import { useEffect } from "react";
import { View } from "react-native";
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from "react-native-reanimated";

const STAGGER_MS = 160;
const swing = { duration: 600, easing: Easing.inOut(Easing.sin) };

/** Three bars that move one after the other while somebody is typing. */
export const PhoneTypingPulse = ({ color }: { color: string }) => (
  <View aria-hidden style={{ height: 18, flexDirection: "row", alignItems: "center", gap: 3 }}>
    {[0, 1, 2].map((place) => (
      <Bar key={place} place={place} color={color} />
    ))}
  </View>
);

function Bar({ place, color }: { place: number; color: string }) {
  const height = useSharedValue(0);
  useEffect(() => {
    // The pause at the end keeps the three bars in step.
    const rest = withTiming(0, { duration: (2 - place) * STAGGER_MS });
    const breath = withSequence(withDelay(place * STAGGER_MS, withTiming(1, swing)), withTiming(0, swing), rest);
    height.value = withRepeat(breath, -1);
    return () => cancelAnimation(height);
  }, [height, place]);
  const breathing = useAnimatedStyle(() => ({
    opacity: 0.45 + 0.45 * height.value,
    transform: [{ scaleY: 0.35 + 0.65 * height.value }],
  }));
  return <Animated.View style={[{ width: 2, height: 12, borderRadius: 1, backgroundColor: color }, breathing]} />;
}
