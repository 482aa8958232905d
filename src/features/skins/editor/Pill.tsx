/*
 * Draws a rounded button with an icon and a label, which the designer's controls and the
 * conversation use for single actions such as retrying or continuing.
 */
import { Pressable } from "react-native";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

type PillProps = { icon: string; label: string; disabled?: boolean; onPress: () => void };

export function Pill({ icon, label, disabled, onPress }: PillProps) {
  // The icon colour comes from the theme in code because it is passed as a prop, while the other
  // colours are class names.
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-2 rounded-full border border-ostrel-border bg-ostrel-surface-raised px-4 active:opacity-65"
      style={disabled && { opacity: 0.5 }}
    >
      <PresentationIcon name={icon} size={16} color={colors.accent} />
      <ProductText role="label">{label}</ProductText>
    </Pressable>
  );
}
