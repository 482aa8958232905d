import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from "react-native-reanimated";

const AnimatedPressable = Animated.createAnimatedComponent(Pressable);
const spring = { damping: 18, stiffness: 320, mass: 0.5 };

type PressableScaleProps = Omit<PressableProps, "style"> & { pressedScale?: number; style?: StyleProp<ViewStyle> };

/** Shrinks a little while it is pressed. */
export function PressableScale({ pressedScale = 0.96, onPressIn, onPressOut, style, ...rest }: PressableScaleProps) {
  const scale = useSharedValue(1);
  const scaled = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <AnimatedPressable
      {...rest}
      onPressIn={(event) => {
        scale.value = withSpring(pressedScale, spring);
        onPressIn?.(event);
      }}
      onPressOut={(event) => {
        scale.value = withSpring(1, spring);
        onPressOut?.(event);
      }}
      style={[style, scaled]}
    />
  );
}
