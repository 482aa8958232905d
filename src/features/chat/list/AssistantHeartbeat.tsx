/*
 * Slides a strip of identical beats to the left behind a window one beat wide. After exactly one
 * beat the strip jumps back to its start, where the picture is the same, so the line seems
 * endless.
 */
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from "react-native-reanimated";
import Svg, { Defs, FeGaussianBlur, FeMerge, FeMergeNode, Filter, Path } from "react-native-svg";
import { useTheme } from "@/slots/theme";

/** The line repeats after this distance. */
const BEAT_WIDTH = 72;
const BEAT_MS = 2000;

/**
 * Each beat is 60 units long and ends at the height where it began, so the beats join up. The 180
 * units of the view box fill 216 points, a scale of 1.2, which makes a beat 60 × 1.2 = 72 points:
 * `BEAT_WIDTH`. Change them together, or the jump shows.
 */
const pulse = [0, 60, 120, 180].map((x) => `M${x} 20h20l3 -3l4 3h3l4 -9l5 17l4 -11l3 3h14`).join("");

/** A moving pulse line, shown while the being hasn't written anything yet. */
export function AssistantHeartbeat() {
  const { colors } = useTheme();
  const x = useSharedValue(0);
  useEffect(() => {
    // -1 repeats without end, each time from 0 again. The easing must be linear, or the speed
    // would change at every seam.
    x.value = withRepeat(withTiming(-BEAT_WIDTH, { duration: BEAT_MS, easing: Easing.linear }), -1);
    return () => cancelAnimation(x);
  }, [x]);
  const passing = useAnimatedStyle(() => ({ transform: [{ translateX: x.value }] }));

  return (
    <View style={styles.window}>
      <Animated.View style={passing}>
        <Svg width={3 * BEAT_WIDTH} height={24} viewBox="0 0 180 40" preserveAspectRatio="xMidYMid slice">
          <Defs>
            <Filter id="heartbeat-glow">
              <FeGaussianBlur in="SourceGraphic" stdDeviation={0.8} result="glow" />
              <FeMerge>
                <FeMergeNode in="glow" />
                <FeMergeNode in="SourceGraphic" />
              </FeMerge>
            </Filter>
          </Defs>
          <Path
            d={pulse}
            fill="none"
            stroke={colors.accent}
            strokeWidth={1}
            strokeLinecap="round"
            strokeLinejoin="round"
            opacity={0.6}
            filter="url(#heartbeat-glow)"
          />
        </Svg>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ window: { width: BEAT_WIDTH, height: 24, overflow: "hidden" } });
