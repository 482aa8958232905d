import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";

/** What the frame around an avatar is called. */
export function useFrameName(assetKey?: string): string {
  const { t, language } = useTranslation();
  const name = useClientSettings(({ values }) => values.growth.assets.find(({ id }) => id === assetKey)?.name);
  if (!assetKey) return t("benefits.defaultFrame");
  return (language === "zh-CN" ? name?.zh : name?.en) || t("benefits.selectedFrame");
}
