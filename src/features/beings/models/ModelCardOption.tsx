import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { modelDisplayName } from "@/core/shared/modelLabels";
import type { ModelCatalogEntry } from "@/data/projections/modelCatalog";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ChoiceMark, ProductOption, ProductText } from "@/ui/kit";
import type { ModelCard } from "./modelChoice";

type ModelCardOptionProps = {
  card: ModelCard;
  /** The entry that stands for the card. */
  shown: ModelCatalogEntry;
  selected: boolean;
  hasBalance: boolean;
  disabled: boolean;
  onPress: () => void;
};

export function ModelCardOption({ card, shown, selected, hasBalance, disabled, onPress }: ModelCardOptionProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const tags = [shown.showLimitedFreeTag && t("model.limitedFree"), hasBalance && t("model.targetedBalanceTag")];
  return (
    <ProductOption
      variant="card"
      label=""
      selected={selected}
      action={{ accessibilityLabel: modelDisplayName(card.name, t), disabled, onPress }}
    >
      <View className="min-h-12 flex-row items-center gap-3 px-1">
        <PresentationIcon name="cpu" size={18} color={selected ? colors.accent : colors.secondary} />
        <View className="flex-1 gap-1">
          <ProductText role="label" numberOfLines={1}>
            {modelDisplayName(shown.displayName, t)}
          </ProductText>
          <View className="flex-row flex-wrap items-center gap-x-3 gap-y-1 empty:hidden">
            {tags.map(
              (tag) =>
                tag && (
                  <View key={tag} className="rounded-full bg-ostrel-success-soft px-2 py-0.5">
                    <ProductText role="caption" tone="success">
                      {tag}
                    </ProductText>
                  </View>
                ),
            )}
            {shown.vision && (
              <View className="flex-row items-center gap-1">
                <PresentationIcon name="image" size={12} color={colors.muted} />
                <ProductText role="caption" tone="muted">
                  {t("model.vision")}
                </ProductText>
              </View>
            )}
          </View>
        </View>
        <ChoiceMark chosen={selected} />
      </View>
    </ProductOption>
  );
}
