import { useRouter } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { IconBadge, PrimaryButton, ProductListGroup, ProductText, useGoBack } from "@/ui/kit";
import { SettingsFrame } from "./SettingsFrame";

const effects = ["FixedBeing", "NoMemory", "RestrictedFeatures", "NoAttachments"];

export function MinorModePage() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/settings");
  const { colors } = useTheme();
  const on = useAppStore((state) => state.me?.minorModeEnabled ?? false);
  return (
    <SettingsFrame
      title={t("settings.minorModeTitle")}
      onBack={goBack}
      footer={
        <PrimaryButton
          icon={on ? "lock" : "shield"}
          label={t(on ? "settings.disableMinorMode" : "settings.enableMinorMode")}
          onPress={() => router.navigate("/settings/minor-mode/password")}
        />
      }
    >
      <View className="items-center pt-4">
        <IconBadge name="shield" size={76} />
        <ProductText role="heading" className="mt-5 text-center" style={{ fontSize: 22, lineHeight: 30 }}>
          {t("settings.minorModeTitle")}
        </ProductText>
        <ProductText tone="secondary" className="mt-1.5 max-w-[300px] text-center">
          {t(on ? "settings.minorModeEnabledDescription" : "settings.minorModeDisabledDescription")}
        </ProductText>
        <View className={`mt-4 rounded-full px-3.5 py-1 ${on ? "bg-ostrel-success-soft" : "bg-ostrel-soft"}`}>
          <ProductText role="caption" tone={on ? "success" : "secondary"}>
            {t(on ? "settings.minorModeEnabledStatus" : "settings.minorModeDisabledStatus")}
          </ProductText>
        </View>
      </View>
      <View className="gap-2.5 pt-3">
        <ProductText role="label" tone="secondary" className="px-1">
          {t("settings.minorModeEffectsTitle")}
        </ProductText>
        <ProductListGroup
          className="px-4"
          items={effects.map((effect) => ({
            key: effect,
            content: (
              <View className="min-h-[52px] flex-row items-center gap-3 py-3">
                <PresentationIcon name="check" size={18} color={colors.success} />
                <ProductText className="flex-1">{t(`settings.minorModeEffect${effect}`)}</ProductText>
              </View>
            ),
          }))}
        />
      </View>
    </SettingsFrame>
  );
}
