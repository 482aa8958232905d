import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useGrowthStore } from "@/session/account/growth";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { GrowthProgress } from "@/ui/growth/GrowthProgress";
import { firstPaperLevel } from "@/ui/growth/paper";
import { getGrowthRoute } from "@/ui/growth/progress";
import { ProductSurface, ProductText } from "@/ui/kit";

/** Tells users who haven't unlocked a keepsake style yet how to get one. */
export function NoPaper() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const state = useGrowthStore((store) => store.state);
  const settings = useClientSettings(({ values }) => values.growth);
  return (
    <View className="grow items-center justify-center gap-3 py-10">
      <PresentationIcon name="bookmark" size={28} color={colors.accent} />
      <ProductText role="heading" className="text-center">
        {t("growth.paperAtLevel", { level: firstPaperLevel })}
      </ProductText>
      <ProductText tone="secondary" className="text-center">
        {t("growth.paperHint")}
      </ProductText>
      <ProductSurface variant="soft" padding={16} className="mt-2 w-full">
        <GrowthProgress state={state} route={getGrowthRoute(settings, state)} open={settings.canEnroll} compact />
      </ProductSurface>
    </View>
  );
}
