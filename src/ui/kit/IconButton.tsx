/*
 * Draws a themed icon inside a round pressable whose touch area is fixed, so a smaller icon is no
 * harder to hit.
 */
import { Pressable } from "react-native";
import { PresentationIcon } from "@/slots/seam/icons";
import { useTheme } from "@/slots/theme";

type IconButtonProps = {
  icon: string;
  /** Read aloud. */
  label: string;
  /**
   * Changes only the drawn icon, not the area that takes the press.
   */
  size?: number;
  /**
   * Used as a key into the theme's colors, so each tone must exist there.
   */
  tone?: "ink" | "secondary" | "muted" | "accent";
  disabled?: boolean;
  testID?: string;
  onPress: () => void;
};

/** An icon with the room that a finger needs. */
export function IconButton({ icon, label, size = 20, tone = "ink", disabled, testID, onPress }: IconButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      testID={testID}
      disabled={disabled}
      onPress={onPress}
      className="size-11 items-center justify-center rounded-full active:opacity-65"
      style={disabled && { opacity: 0.4 }}
    >
      <PresentationIcon name={icon} size={size} color={colors[tone]} />
    </Pressable>
  );
}
