import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { packagedGrowthAssets } from "@/ui/growth/catalog";
import { ProductSurface, ProductText } from "@/ui/kit";
import { assetName } from "./GrowthAssetPreview";

/** Without the parts of themes (ids with ":"), since they come with their theme. */
const rewards = packagedGrowthAssets.filter(({ id }) => !id.includes(":"));
const levels = [...new Set(rewards.map((asset) => asset.level))].sort((one, other) => one - other);

/** Lists the rewards of each level and marks the levels that the user has reached. */
export function LevelRewards({ reached }: { reached: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  /** Without duplicates: a theme and the assets that match it can have the same name. */
  const namesAt = (level: number) => [...new Set(rewards.filter((asset) => asset.level === level).map(assetName))];
  return (
    <View className="gap-2">
      <ProductText role="label" accessibilityRole="header">
        {t("benefits.levelRewardsLink")}
      </ProductText>
      <ProductSurface variant="group" className="gap-3 p-4">
        {levels.map((level) => (
          <View key={level} className="flex-row items-baseline gap-3">
            <ProductText role="label" tone={level <= reached ? "accent" : "secondary"} style={{ minWidth: 48 }}>
              {t("growth.level", { level })}
            </ProductText>
            <ProductText role="caption" tone="secondary" className="flex-1">
              {namesAt(level).join(" · ")}
            </ProductText>
            {level <= reached && <PresentationIcon name="check" size={16} color={colors.accent} />}
          </View>
        ))}
      </ProductSurface>
    </View>
  );
}
