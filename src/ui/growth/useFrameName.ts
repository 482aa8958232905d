import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";

/** The name of something that growth unlocks; empty until the server's list is there. */
export function useGrowthAssetName(assetKey = ""): string {
  const { language } = useTranslation();
  // The parts of a theme have the theme's name.
  const [id] = assetKey.split(":");
  const name = useClientSettings(({ values }) => values.growth.assets.find((asset) => asset.id === id)?.name);
  return (language === "zh-CN" ? name?.zh : name?.en) ?? "";
}

/** What the frame around an avatar is called. */
export function useFrameName(assetKey?: string): string {
  const { t } = useTranslation();
  const name = useGrowthAssetName(assetKey);
  return assetKey ? name || t("benefits.selectedFrame") : t("benefits.defaultFrame");
}
