import type { ReactNode } from "react";
import { Pressable } from "react-native";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type IconButtonProps = { icon: string; label: string; disabled?: boolean; onPress: () => void; children?: ReactNode };

export function IconButton({ icon, label, disabled, onPress }: IconButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      className="size-11 items-center justify-center rounded-full active:opacity-65"
      style={disabled && { opacity: 0.4 }}
    >
      <PresentationIcon name={icon} size={20} color={colors.ink} />
    </Pressable>
  );
}
