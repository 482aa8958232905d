import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductOption, ProductSurface, ProductText } from "@/ui/kit";
import { proactiveFrequencies, readProactiveFrequency, type ProactiveFrequency } from "./proactiveFrequency";

type ProactiveFrequencyChoiceProps = {
  instruction: string;
  disabled: boolean;
  onChange: (frequency: ProactiveFrequency) => void;
};

/** How often a being writes first. The choice is a line of its instruction, and is saved with it. */
export function ProactiveFrequencyChoice({ instruction, disabled, onChange }: ProactiveFrequencyChoiceProps) {
  const { t } = useTranslation();
  const chosen = readProactiveFrequency(instruction);
  return (
    <ProductSurface className="gap-3 p-4">
      <ProductText role="label">{t("being.proactiveFrequencyTitle")}</ProductText>
      <View role="radiogroup" aria-label={t("being.proactiveFrequencyTitle")} className="flex-row flex-wrap gap-1">
        {proactiveFrequencies.map((frequency) => (
          <ProductOption
            key={frequency}
            variant="segment"
            label={t(`being.proactiveFrequency.${frequency}`)}
            selected={frequency === chosen}
            // Equal thirds are too narrow for a long word with its mark.
            style={{ flexGrow: 1 }}
            action={{ disabled, onPress: () => onChange(frequency) }}
          />
        ))}
      </View>
      <ProductText role="caption" tone="muted">
        {t("being.proactiveFrequencyHint")}
      </ProductText>
    </ProductSurface>
  );
}
