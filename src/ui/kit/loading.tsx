import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ProductButton } from "./controls";
import { ProductText } from "./ProductText";

/** In place of what is on its way. */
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

/** In place of what couldn't be loaded, or `inline` above what is left of it. */
export function LoadFailure({ text, inline, onRetry }: LoadFailureProps) {
  const { t } = useTranslation();
  return (
    <View role="alert" className={`items-center gap-4 px-8 ${inline ? "py-6" : "grow justify-center py-16"}`}>
      <ProductText tone="secondary" className="text-center">
        {text}
      </ProductText>
      <ProductButton compact pill variant="secondary" label={t("common.retry")} action={{ onPress: onRetry }} />
    </View>
  );
}
