/*
 * Draws small dots that pulse in a wave. One shared value per dot drives both its opacity and its
 * scale, and the dots differ only in their start delay.
 */
import { useEffect } from "react";
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from "react-native-reanimated";

type BreathingDotProps = { delay: number; color: string; size?: number };

/**
 * Lowest opacity. The scale then is 0.72 + 0.28 * 0.35 = 0.818, and 1 at the peak.
 */
const REST = 0.35;
const duration = 420;

/** Pulses as long as it is on screen. */
function BreathingDot({ delay, color, size = 4 }: BreathingDotProps) {
  const progress = useSharedValue(REST);
  useEffect(() => {
    const breath = withSequence(withTiming(1, { duration }), withTiming(REST, { duration }));
    progress.value = REST;
    // The delay is outside the endless repeat and so applies once. Inside it, the dots would drift
    // apart.
    progress.value = withDelay(delay, withRepeat(breath, -1));
    return () => cancelAnimation(progress);
  }, [delay, progress]);
  const breathing = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ scale: 0.72 + 0.28 * progress.value }],
  }));
  return (
    <Animated.View style={[{ width: size, height: size, borderRadius: size / 2, backgroundColor: color }, breathing]} />
  );
}

/** Three dots that breathe one after the other. */
export const BreathingDots = (dot: Omit<BreathingDotProps, "delay">) =>
  [0, 140, 280].map((delay) => <BreathingDot key={delay} delay={delay} {...dot} />);
