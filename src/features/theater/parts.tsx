import type { ReactNode } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductText } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

/** In place of what couldn't be loaded, or above what is left of it. */
export function LoadFailure({ text, onRetry }: { text: string; onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <View role="alert" className="items-center gap-3 px-8 py-6">
      <ProductText tone="secondary" className="text-center">
        {text}
      </ProductText>
      <ProductButton compact pill variant="secondary" label={t("common.retry")} action={{ onPress: onRetry }} />
    </View>
  );
}

export function Loading() {
  const { colors } = useTheme();
  return (
    <View className="flex-1 items-center justify-center py-16">
      <ActivityIndicator color={colors.accent} />
    </View>
  );
}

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
