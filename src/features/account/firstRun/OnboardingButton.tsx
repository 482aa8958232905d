import { Pressable } from "react-native";
import { PresentationIcon, shadowStyle } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

type OnboardingButtonProps = { label: string; disabled?: boolean; onPress: () => void };

/**
 * Continues to the next step. The button looks the same while disabled, because it is only disabled while a step is
 * being saved.
 */
export function OnboardingButton({ label, disabled, onPress }: OnboardingButtonProps) {
  const { colors, resolvedTheme } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      className="h-[54px] w-full flex-row items-center justify-center gap-2 rounded-full bg-ostrel-accent-solid active:opacity-80"
      style={{ boxShadow: shadowStyle({ colors, colorScheme: resolvedTheme }, "accent") }}
    >
      <ProductText role="label" tone="onAccent">
        {label}
      </ProductText>
      <PresentationIcon name="arrow-right" size={18} color={colors.onAccent} />
    </Pressable>
  );
}
