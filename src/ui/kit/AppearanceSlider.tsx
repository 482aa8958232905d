/*
 * Turns a horizontal drag or a screen reader's action into a number between 0 and `max`. The
 * slider converts between that value and a share of the track, while the track draws the share and
 * passes drags back as a share. The value itself stays with the caller, so the knob moves only
 * when a new `value` comes in.
 */
import type { ReactNode } from "react";
import { View, type ViewProps } from "react-native";
import { useTheme } from "@/slots/theme";
import { useHorizontalDrag } from "./useHorizontalDrag";

type AppearanceSliderProps = {
  label: string;
  value: number;
  max: number;
  step: number;
  disabled?: boolean;
  onChange: (value: number) => void;
};

/** Chooses a value from 0 to `max`. */
export function AppearanceSlider({ label, value, max, step, disabled = false, onChange }: AppearanceSliderProps) {
  const { colors } = useTheme();
  const change = (next: number) => {
    // Limits both drags and accessibility actions, and drops them while disabled.
    if (!disabled) onChange(Math.min(max, Math.max(0, next)));
  };
  // With a `max` of 25 and a `step` of 10, the far end rounds to 30, which `change` then cuts to
  // 25.
  const onDrag = (share: number) => change(Math.round((share * max) / step) * step);
  // Keeps the knob on the track even if the given value lies outside the range.
  const share = Math.min(1, Math.max(0, value / max));
  return (
    <SliderTrack
      share={share}
      disabled={disabled}
      onDrag={onDrag}
      accessibilityLabel={label}
      aria-valuemin={0}
      aria-valuemax={max}
      aria-valuenow={value}
      accessibilityActions={[{ name: "increment" }, { name: "decrement" }]}
      onAccessibilityAction={({ nativeEvent }) =>
        change(value + (nativeEvent.actionName === "increment" ? step : -step))
      }
      style={{ opacity: disabled ? 0.5 : 1 }}
    >
      <View
        className="absolute size-6 rounded-full bg-ostrel-accent-solid"
        style={{ left: `${share * 100}%`, marginLeft: -KNOB / 2, borderWidth: 3, borderColor: colors.surfaceRaised }}
      />
    </SliderTrack>
  );
}

/** How wide the knobs are. */
const KNOB = 24;

type SliderTrackProps = ViewProps & {
  /** How much of it is filled. */
  share: number;
  disabled: boolean;
  onDrag: (share: number) => void;
  /** What stands on the track. */
  children: ReactNode;
};

/**
 * A track along which a finger moves. It also takes touches a little beyond its ends, where half of the knob can be.
 */
export function SliderTrack({ share, disabled, onDrag, children, style, ...view }: SliderTrackProps) {
  // These 12 points equal the padding below, which widens the touch area at both ends while the
  // negative margin keeps the visible track at its full width.
  const drag = useHorizontalDrag({ disabled, margin: KNOB / 2, onDrag });
  return (
    <View
      {...view}
      {...drag}
      accessible
      accessibilityRole="adjustable"
      aria-disabled={disabled}
      className="h-11 justify-center"
      style={[{ marginHorizontal: -KNOB / 2, paddingHorizontal: KNOB / 2 }, style]}
    >
      <View className="justify-center" pointerEvents="none">
        <View className="h-1 rounded-full bg-ostrel-border">
          <View className="h-1 rounded-full bg-ostrel-accent-solid" style={{ width: `${share * 100}%` }} />
        </View>
        {children}
      </View>
    </View>
  );
}
