/*
 * Renders a pressable label that turns into a spinner while busy, yet keeps the label as its
 * accessible name.
 */
import { ActivityIndicator, Pressable } from "react-native";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

/**
 * `busy` changes the look and `aria-busy` but doesn't block presses; a caller that wants both has
 * to set `disabled` too. `className` is added after the button's own classes.
 */
type FieldActionProps = { label: string; disabled: boolean; busy?: boolean; className?: string; onPress: () => void };

/** A button of words at the end of a text field. */
export function FieldAction({ label, disabled, busy, className = "", onPress }: FieldActionProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={Boolean(busy)}
      disabled={disabled}
      hitSlop={12}
      onPress={onPress}
      className={`items-end justify-center active:opacity-65 ${className}`}
    >
      {busy ? (
        <ActivityIndicator size="small" color={colors.muted} />
      ) : (
        <ProductText role="label" tone={disabled ? "muted" : "accent"} numberOfLines={1} style={{ fontSize: 14 }}>
          {label}
        </ProductText>
      )}
    </Pressable>
  );
}
