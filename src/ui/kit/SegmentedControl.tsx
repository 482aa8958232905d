import { View } from "react-native";
import { useTheme } from "@/slots/theme";
import { ProductButton } from "./controls";
import { ProductSurface } from "./ProductSurface";
import { ProductText } from "./ProductText";

type SegmentedControlProps<Value extends string> = {
  value: Value;
  options: readonly { value: Value; label: string }[];
  onChange: (value: Value) => void;
  className?: string;
  textClassName?: string;
};

/** Chooses one of a few options, side by side. Pressing the chosen one calls `onChange`, too. */
export function SegmentedControl<Value extends string>(props: SegmentedControlProps<Value>) {
  const { value, options, onChange, className = "", textClassName = "" } = props;
  const { resolvedTheme } = useTheme();
  return (
    <ProductSurface variant="soft" role="tablist" className={`min-h-11 flex-row p-1 ${className}`}>
      {options.map((option) => {
        const selected = option.value === value;
        return (
          <View key={option.value} className="flex-1">
            <ProductButton
              compact
              variant={selected ? "secondary" : "ghost"}
              // In the dark a raised surface is darker than its track, and would look like a hole.
              accent={selected && resolvedTheme === "dark"}
              label={option.label}
              action={{
                accessibilityRole: "tab",
                accessibilityLabel: option.label,
                accessibilityState: { selected },
                onPress: () => onChange(option.value),
              }}
            >
              <ProductText
                role="label"
                tone={selected ? "accent" : "secondary"}
                numberOfLines={1}
                // Three tabs share the width of a phone.
                maxFontSizeMultiplier={1.2}
                className={`text-center ${textClassName}`}
              >
                {option.label}
              </ProductText>
            </ProductButton>
          </View>
        );
      })}
    </ProductSurface>
  );
}
