import { useRouter, type Href } from "expo-router";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductSurface, ProductText } from "@/ui/kit";

/**
 * Leads back to a file that the server has already read, and that the user may have paid for, but that isn't imported
 * yet.
 */
export function ReadFile({ name, page }: { name: string; page: Href }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const title = t("import.fileRead", { file: name });
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={() => router.navigate(page)}
      className="active:opacity-65"
    >
      <ProductSurface variant="soft" className="flex-row items-center gap-3 p-4">
        <PresentationIcon name="check-circle" size={20} color={colors.accent} />
        <View className="flex-1 gap-0.5">
          <ProductText role="label" numberOfLines={2}>
            {title}
          </ProductText>
          <ProductText role="caption" tone="secondary">
            {t("import.fileReadHint")}
          </ProductText>
        </View>
        <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
      </ProductSurface>
    </Pressable>
  );
}
