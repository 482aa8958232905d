import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { formatInteger, formatModelPrice, modelDisplayName, modelFamilyDisplayName } from "@/core/shared/modelLabels";
import type { ModelCatalogEntry } from "@/data/projections/modelCatalog";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductSurface, ProductText, StepSlider, SwitchRow } from "@/ui/kit";
import { switchedOption, type ModelCard } from "./modelChoice";

type ModelDetailsProps = {
  card: ModelCard;
  entry: ModelCatalogEntry;
  reasoning: string;
  /** What can be spent on this model alone. */
  balance: bigint;
  disabled: boolean;
  onChooseEntry: (entry: ModelCatalogEntry) => void;
  onChangeReasoning: (option: string) => void;
};

/** What the chosen model costs, where it comes from and how long it thinks. */
export function ModelDetails(props: ModelDetailsProps) {
  const { card, entry, reasoning, balance, disabled, onChooseEntry, onChangeReasoning } = props;
  const { t, language } = useTranslation();
  const isOfficial = entry.modelGroup === "official";
  const other = card.variants.find(({ modelGroup }) => modelGroup !== entry.modelGroup);
  const price = (amount: string) =>
    formatModelPrice(amount, entry.userPriceCurrency, t("model.priceUnavailable"), (resonance) =>
      t("model.resonancePerMillion", { amount: resonance }),
    );
  return (
    <ProductSurface className="gap-4 p-4">
      <View className="flex-row items-start gap-3">
        <View className="flex-1 gap-0.5">
          <ProductText role="heading" numberOfLines={2}>
            {modelDisplayName(entry.displayName, t)}
          </ProductText>
          <ProductText role="caption" tone="muted">
            {modelFamilyDisplayName(card.family, t)}
          </ProductText>
        </View>
        <View className="rounded-full bg-ostrel-soft px-3 py-1">
          <ProductText role="caption" tone="secondary">
            {t(isOfficial ? "model.sourceGroups.official" : "model.sourceGroups.costEffective")}
          </ProductText>
        </View>
      </View>
      <View className="gap-1.5">
        <View className="flex-row gap-3">
          <Price label={t("model.input")} price={price(entry.userUncachedInputPricePerMillion)} />
          <Price label={t("model.output")} price={price(entry.userOutputPricePerMillion)} />
        </View>
        <ProductText role="caption" tone="muted">
          {t("model.priceUnit")}
        </ProductText>
      </View>
      {balance > 0n && (
        <View className="flex-row items-center gap-3 rounded-xl bg-ostrel-success-soft px-3 py-2.5">
          <View className="flex-1">
            <ProductText role="label">{t("model.targetedBalanceTitle")}</ProductText>
            <ProductText role="caption" tone="secondary">
              {t("model.targetedBalanceHint")}
            </ProductText>
          </View>
          <ProductText role="label" tone="success">
            {formatInteger(balance, language)}
          </ProductText>
        </View>
      )}
      {other && (
        <SwitchRow
          label={t("model.officialSource")}
          hint={t("model.sourceSwitchDescription")}
          switchLabel={t("model.sourceSwitchDescription")}
          value={isOfficial}
          disabled={disabled}
          onValueChange={() => onChooseEntry(other)}
        />
      )}
      <Reasoning
        options={entry.reasoningAllowedOptions}
        value={reasoning}
        disabled={disabled}
        onChange={onChangeReasoning}
      />
    </ProductSurface>
  );
}

const Price = ({ label, price }: { label: string; price: string }) => (
  <View className="flex-1 gap-0.5 rounded-xl bg-ostrel-soft px-3 py-2.5">
    <ProductText role="caption" tone="muted">
      {label}
    </ProductText>
    <ProductText role="label">{price}</ProductText>
  </View>
);

type ReasoningProps = { options: string[]; value: string; disabled: boolean; onChange: (option: string) => void };

/** A switch where a model only thinks or doesn't, a slider where it knows degrees. */
function Reasoning({ options, value, disabled, onChange }: ReasoningProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (options.length < 2) return null;
  const on = switchedOption(options);
  if (on !== undefined) {
    return (
      <SwitchRow
        label={t("model.reasoning")}
        hint={t("model.reasoningDescription")}
        switchLabel={t("model.reasoningDescription")}
        value={value === on}
        disabled={disabled}
        onValueChange={(isOn) => onChange(isOn ? on : "off")}
      />
    );
  }
  const nameOf = (option: string) => (option ? t(`model.reasoningOptions.${option}`, { defaultValue: option }) : "");
  const step = Math.max(0, options.indexOf(value));
  return (
    <View>
      <View className="flex-row items-center gap-2">
        <PresentationIcon name="sliders" size={16} color={colors.secondary} />
        <ProductText role="label" className="flex-1">
          {t("model.reasoning")}
        </ProductText>
        <ProductText role="caption" tone="accent">
          {nameOf(value)}
        </ProductText>
      </View>
      <View className="px-3">
        <StepSlider
          label={t("model.reasoning")}
          valueText={nameOf(value)}
          steps={options.length}
          step={step}
          disabled={disabled}
          onChange={(chosen) => onChange(options[chosen]!)}
        />
      </View>
      <View aria-hidden className="flex-row justify-between">
        {options.map((option, place) => (
          <ProductText key={option} role="caption" tone={place === step ? "accent" : "muted"}>
            {nameOf(option)}
          </ProductText>
        ))}
      </View>
    </View>
  );
}
