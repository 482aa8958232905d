import { useRouter } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useGrowthAppearance } from "@/session/account/growth";
import { useGrowthAssetName } from "@/ui/growth/useFrameName";
import { ProductButton, ProductText } from "@/ui/kit";

/**
 * Tells the user that a background unlocked by growth covers the being's own picture, and opens the page where it can
 * be changed.
 */
export function BackgroundCover({ beingId }: { beingId: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const worn = useGrowthAppearance(beingId)?.backgroundAssetKey;
  const name = useGrowthAssetName(worn);
  if (!worn) return null;
  const kind = worn.startsWith("theme") ? "theme" : "background";
  return (
    <View className="-mt-2 flex-row flex-wrap items-center justify-between gap-2 px-4">
      <ProductText role="caption" tone="secondary" className="flex-1">
        {t("background.covered", { name })}
      </ProductText>
      <ProductButton
        compact
        pill
        variant="secondary"
        label={t("background.changeCover")}
        action={{
          onPress: () =>
            router.navigate({ pathname: "/growth/appearance", params: { kind, target: "being", being_id: beingId } }),
        }}
      />
    </View>
  );
}
