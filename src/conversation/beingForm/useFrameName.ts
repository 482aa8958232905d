import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useGrowthAppearance } from "@/session/growth";

/** What the frame around a being's avatar is called. */
export function useFrameName(beingId?: string): string {
  const { t, language } = useTranslation();
  const key = useGrowthAppearance(beingId)?.avatarFrameAssetKey;
  const name = useClientSettings(({ values }) => values.growth.assets.find(({ id }) => id === key)?.name);
  if (!key) return t("benefits.defaultFrame");
  return (language === "zh-CN" ? name?.zh : name?.en) || t("benefits.selectedFrame");
}
