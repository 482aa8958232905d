import { View } from "react-native";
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
    if (!disabled) onChange(Math.min(max, Math.max(0, next)));
  };
  const track = useHorizontalDrag({ disabled, onDrag: (share) => change(Math.round((share * max) / step) * step) });
  const share = Math.min(1, Math.max(0, value / max));
  return (
    <View
      {...track}
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      aria-disabled={disabled}
      aria-valuemin={0}
      aria-valuemax={max}
      aria-valuenow={value}
      accessibilityActions={[{ name: "increment" }, { name: "decrement" }]}
      onAccessibilityAction={({ nativeEvent }) =>
        change(value + (nativeEvent.actionName === "increment" ? step : -step))
      }
      className="h-11 justify-center"
      style={{ opacity: disabled ? 0.5 : 1 }}
    >
      <SliderTrack share={share} />
      <View
        className="absolute size-6 rounded-full bg-ostrel-accent-solid"
        style={{ left: `${share * 100}%`, marginLeft: -12, borderWidth: 3, borderColor: colors.surfaceRaised }}
        pointerEvents="none"
      />
    </View>
  );
}

export const SliderTrack = ({ share }: { share: number }) => (
  <View className="h-1 rounded-full bg-ostrel-border" pointerEvents="none">
    <View className="h-1 rounded-full bg-ostrel-accent-solid" style={{ width: `${share * 100}%` }} />
  </View>
);
