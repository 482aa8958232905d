/*
 * A bottom sheet in which the user chooses the model that a card plays with. It lists the local
 * model catalog, each entry with its name and a line of prices, and marks the one whose id equals
 * `modelId`. Pressing an entry only reports its id through `onChoose`. The mark moves when the
 * parent passes the new `modelId`, and the sheet closes when the parent changes `visible`.
 */
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { modelDisplayName, formatModelPrice } from "@/core/shared/modelLabels";
import { useLocalModelCatalog, type ModelCatalogEntry } from "@/data/projections/modelCatalog";
import { ChoiceMark, ProductOption, ProductText } from "@/ui/kit";
import { ProductBottomSheet, SheetHead } from "@/ui/sheets";

type ModelSheetProps = {
  visible: boolean;
  modelId: string;
  /**
   * Blocks choosing, but the list stays readable and the sheet can still be closed.
   */
  disabled: boolean;
  onChoose: (modelId: string) => void;
  onClose: () => void;
};

export function ModelSheet({ visible, modelId, disabled, onChoose, onClose }: ModelSheetProps) {
  const { t } = useTranslation();
  const models = useLocalModelCatalog();
  // Puts the model's group and its input and output prices into one translated line. The input
  // price is the one for uncached input. Any group other than "official" gets the "costEffective"
  // label.
  const priceLine = (model: ModelCatalogEntry) => {
    // Both amounts are in the model's own currency. The last two arguments supply the text for a
    // missing price and the wording for an amount in resonance.
    const price = (amount: string) =>
      formatModelPrice(amount, model.userPriceCurrency, t("roleplay.noPrice"), (resonance) =>
        t("model.resonancePerMillion", { amount: resonance }),
      );
    return t("roleplay.modelPrices", {
      source: t(model.modelGroup === "official" ? "roleplay.official" : "roleplay.costEffective"),
      input: price(model.userUncachedInputPricePerMillion),
      output: price(model.userOutputPricePerMillion),
    });
  };
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      maxWidth={560}
      contentContainerClassName="px-5 pb-7"
      header={<SheetHead title={t("roleplay.selectModel")} onClose={onClose} />}
      onClose={onClose}
    >
      <ProductText tone="secondary" className={models.length === 0 ? "py-8 text-center" : "pb-3"}>
        {t(models.length === 0 ? "roleplay.noModels" : "model.priceUnit")}
      </ProductText>
      <View role="radiogroup" className="gap-2.5">
        {models.map((model) => {
          const name = modelDisplayName(model.displayName, t);
          return (
            <ProductOption
              key={model.id}
              variant="card"
              label={name}
              selected={model.id === modelId}
              action={{ disabled, onPress: () => onChoose(model.id) }}
            >
              <View className="min-h-11 flex-row items-center gap-3 px-1">
                <View className="flex-1">
                  <ProductText role="label">{name}</ProductText>
                  <ProductText role="caption" tone="secondary">
                    {priceLine(model)}
                  </ProductText>
                </View>
                <ChoiceMark chosen={model.id === modelId} />
              </View>
            </ProductOption>
          );
        })}
      </View>
    </ProductBottomSheet>
  );
}
