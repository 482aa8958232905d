import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useAvailableBeings } from "@/session/available";
import { ProductText } from "@/ui/kit";
import { useHippocampusPalette } from "./palette";

export function useBeingName(beingId: string): string {
  const { t } = useTranslation();
  const being = useAvailableBeings().find((known) => known.beingId === beingId);
  return being?.beingName || t("common.being");
}

export function Loading() {
  const { t } = useTranslation();
  const { warm } = useHippocampusPalette();
  return (
    <View className="flex-1 items-center justify-center gap-3 py-16">
      <ActivityIndicator color={warm} />
      <ProductText role="caption" tone="secondary">
        {t("hippocampus.loading")}
      </ProductText>
    </View>
  );
}
