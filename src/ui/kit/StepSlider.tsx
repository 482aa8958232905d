import { useEffect, useRef } from "react";
import { View } from "react-native";
import { SliderTrack } from "./AppearanceSlider";

type StepSliderProps = {
  label: string;
  /** What the chosen step is called. */
  valueText: string;
  /** At least two. */
  steps: number;
  step: number;
  disabled?: boolean;
  onChange: (step: number) => void;
};

/** Chooses one of a few steps; a dragging finger finds the nearest. */
export function StepSlider({ label, valueText, steps, step, disabled = false, onChange }: StepSliderProps) {
  const last = steps - 1;
  // A drag reports faster than the page draws.
  const reported = useRef(step);
  const choose = (next: number) => {
    const chosen = Math.min(last, Math.max(0, next));
    if (disabled || chosen === reported.current) return;
    reported.current = chosen;
    onChange(chosen);
  };
  useEffect(() => {
    reported.current = step;
  });
  const placed = (place: number, size: number) =>
    ({ left: `${(place / last) * 100}%`, marginLeft: -size / 2 }) as const;
  return (
    <SliderTrack
      share={step / last}
      disabled={disabled}
      onDrag={(share) => choose(Math.round(share * last))}
      accessibilityLabel={label}
      aria-valuemin={0}
      aria-valuemax={last}
      aria-valuenow={step}
      aria-valuetext={valueText}
      accessibilityActions={[{ name: "increment" }, { name: "decrement" }]}
      onAccessibilityAction={({ nativeEvent }) => choose(step + (nativeEvent.actionName === "increment" ? 1 : -1))}
    >
      {Array.from({ length: steps }, (_, place) => (
        <View
          key={place}
          className={`absolute size-2 rounded-full ${place <= step ? "bg-ostrel-accent-solid" : "border border-ostrel-border bg-ostrel-surface-raised"}`}
          style={placed(place, 8)}
        />
      ))}
      <View
        className="absolute size-6 rounded-full border-2 border-ostrel-accent-solid bg-ostrel-surface-raised"
        style={placed(step, 24)}
      />
    </SliderTrack>
  );
}
