import { View } from "react-native";
import { contextFields, type ContextTexts } from "@/beings/form/beingEdits";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { modelDisplayName } from "@/core/shared/modelLabels";
import { useLocalModelCatalog } from "@/data/projections/modelCatalog";
import { SettingRow, ProductSurface, ProductText, ProductTextField } from "@/ui/kit";

type AssistantSettingsProps = {
  context: ContextTexts;
  isValid: boolean;
  disabled: boolean;
  onChange: (context: ContextTexts) => void;
  onOpenModels: () => void;
};

/** What only the product's assistant has: a model beside the default one, and how far its attention reaches. */
export function AssistantSettings({ context, isValid, disabled, onChange, onOpenModels }: AssistantSettingsProps) {
  const { t } = useTranslation();
  return (
    <>
      <ProductSurface className="px-4">
        <SettingRow
          icon="cpu"
          title={t("being.assistantModel.title")}
          description={useModelDescription()}
          onPress={onOpenModels}
        />
      </ProductSurface>
      <ProductSurface className="gap-4 p-4">
        <View className="gap-1">
          <ProductText role="label">{t("being.assistantContext.title")}</ProductText>
          <ProductText role="caption" tone="secondary">
            {t("being.assistantContext.hint")}
          </ProductText>
        </View>
        {contextFields.map((field) => (
          <ProductTextField
            key={field}
            label={t(`being.assistantContext.${field}`)}
            keyboardType="number-pad"
            value={context[field]}
            editable={!disabled}
            onChangeText={(text) => onChange({ ...context, [field]: text })}
          />
        ))}
        {!isValid && (
          <ProductText role="caption" tone="danger" accessibilityRole="alert">
            {t("errors.server.being.assistantContextInvalid")}
          </ProductText>
        )}
      </ProductSurface>
    </>
  );
}

function useModelDescription(): string {
  const { t } = useTranslation();
  const { modelId, reasoningOption } = useClientSettings(({ values }) => values.assistantModel);
  const model = useLocalModelCatalog().find(({ id }) => id === modelId);
  if (!modelId) return t("being.assistantModel.followGlobal");
  if (!model) return t("being.assistantModel.outsideCatalog");
  const name = modelDisplayName(model.displayName, t);
  const reasoning = reasoningOption || model.reasoningDefaultOption;
  return reasoning ? `${name}\n${t("model.reasoning")} · ${t(`model.reasoningOptions.${reasoning}`)}` : name;
}
