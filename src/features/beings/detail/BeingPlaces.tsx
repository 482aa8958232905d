import { useRouter } from "expo-router";
import { View } from "react-native";
import { isAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { memoriesOf } from "@/core/navigation/addresses";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { BeingIdentity } from "@/data/projections/chats";
import { useLocalBeingStickers } from "@/data/projections/stickers";
import { SettingRow, ProductListGroup, ProductSurface, ProductText } from "@/ui/kit";
import { useBeingMemoryCounts } from "../useBeingMemoryCounts";

type BeingPlacesProps = {
  being: BeingIdentity;
  /** The name as it is being edited. */
  name: string;
  disabled: boolean;
};

/** What else belongs to a being, each on pages of its own. */
export function BeingPlaces({ being, name, disabled }: BeingPlacesProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { beingId } = being;
  const memoryCount = useBeingMemoryCounts()?.get(beingId);
  const stickers = useLocalBeingStickers().filter((sticker) => sticker.beingId === beingId);
  const hasSkills = useClientSettings(({ values }) => values.contact.showBeingSkillEntry);
  const memories =
    memoryCount === undefined
      ? t("being.loadingShortCount")
      : t("being.independentMemoryCount", { count: memoryCount });
  return (
    <>
      {!isAssistant(being) && (
        <View className="gap-2">
          <ProductText role="label" tone="secondary" accessibilityRole="header" className="px-1">
            {t("being.independentMemory")}
          </ProductText>
          <ProductSurface className="px-4">
            <SettingRow
              icon="book-open"
              title={t("hippocampus.ofBeing", { name })}
              description={t("hippocampus.subtitle")}
              value={memories}
              label={t("being.viewIndependentMemory")}
              disabled={disabled}
              onPress={() => router.navigate(memoriesOf(beingId))}
            />
          </ProductSurface>
        </View>
      )}
      <ProductListGroup
        className="px-4"
        items={[
          {
            key: "skills",
            visible: hasSkills,
            content: (
              <SettingRow
                icon="zap"
                title={t("beingSkills.title")}
                description={t("beingSkills.entryHint")}
                disabled={disabled}
                onPress={() => router.navigate({ pathname: "/beings/[beingId]/skills", params: { beingId } })}
              />
            ),
          },
          {
            key: "stickers",
            content: (
              <SettingRow
                icon="smile"
                title={t("phone.beingStickers.entry")}
                description={t("phone.beingStickers.entryHint", { name })}
                value={t("phone.beingStickers.count", { count: stickers.length })}
                disabled={disabled}
                onPress={() => router.navigate({ pathname: "/beings/[beingId]/stickers", params: { beingId } })}
              />
            ),
          },
        ]}
      />
    </>
  );
}
