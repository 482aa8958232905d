import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import {
  PrimaryButton,
  ProductHeader,
  ProductPage,
  ProductSurface,
  ProductText,
  ProductTextField,
  ScrollArea,
  useGoBack,
} from "@/ui/kit";

const fields = ["baseURL", "apiKey", "modelName"] as const;

/** Where a model service of the user's own will be connected. Nothing typed here is stored or sent. */
export function PrivateAPIPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const goBack = useGoBack("/models");
  const [values, setValues] = useState({ baseURL: "", apiKey: "", modelName: "" });
  return (
    <ProductPage>
      <ProductHeader title={t("model.addPrivateAPI")} onBack={goBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-5 self-center px-5 pb-6 pt-2">
        <ProductSurface variant="soft" className="flex-row gap-3 p-4">
          <PresentationIcon name="info" size={18} color={colors.info} />
          <View className="flex-1 gap-1">
            <ProductText role="label">{t("model.connectService")}</ProductText>
            <ProductText role="caption" tone="secondary">
              {t("model.privateUnavailableDescription")}
            </ProductText>
          </View>
        </ProductSurface>
        {fields.map((field) => (
          <ProductTextField
            key={field}
            label={t(`model.${field}`)}
            placeholder={t(`model.${field}Placeholder`)}
            placeholderTextColor={colors.muted}
            value={values[field]}
            onChangeText={(text) => setValues((current) => ({ ...current, [field]: text }))}
            secureTextEntry={field === "apiKey"}
            autoCapitalize="none"
            autoComplete={field === "apiKey" ? "new-password" : field === "baseURL" ? "url" : "off"}
            inputMode={field === "baseURL" ? "url" : "text"}
            importantForAutofill="no"
            textContentType="none"
          />
        ))}
      </ScrollArea>
      <View className="w-full max-w-[520px] self-center px-5 pb-6 pt-3">
        <PrimaryButton icon="lock" label={t("model.unavailable")} disabled onPress={() => undefined} />
      </View>
    </ProductPage>
  );
}
