import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ProductButton } from "./controls";
import { ProductText } from "./ProductText";

/** Shown while content is loading. */
export function Loading({ text }: { text?: string }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View className="grow items-center justify-center gap-4 px-8 py-16">
      <ActivityIndicator color={colors.accent} accessibilityLabel={t("common.loading")} />
      {text && (
        <ProductText tone="secondary" className="text-center">
          {text}
        </ProductText>
      )}
    </View>
  );
}

type LoadFailureProps = { text: string; inline?: boolean; onRetry: () => void };

/**
 * Shown instead of content that couldn't be loaded or, with `inline`, beside the part that could. Draws nothing without
 * a text.
 */
export function LoadFailure({ text, inline = false, onRetry }: LoadFailureProps) {
  const { t } = useTranslation();
  const label = t("common.retry");
  if (!text) return null;
  return inline ? (
    <View
      testID="load-failure"
      role="alert"
      aria-live="polite"
      className="flex-row items-center gap-2 rounded-2xl bg-ostrel-danger-soft py-1 pl-4 pr-1"
    >
      <ProductText tone="danger" className="flex-1">
        {text}
      </ProductText>
      <ProductButton compact accent variant="ghost" label={label} action={{ onPress: onRetry }} />
    </View>
  ) : (
    <View
      testID="load-failure"
      role="alert"
      aria-live="polite"
      className="grow items-center justify-center gap-4 px-8 py-16"
    >
      <ProductText tone="secondary" className="text-center">
        {text}
      </ProductText>
      <ProductButton compact pill variant="secondary" label={label} action={{ onPress: onRetry }} />
    </View>
  );
}
