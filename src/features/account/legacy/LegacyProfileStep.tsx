import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useAppStore } from "@/session/store";
import { useTheme } from "@/slots/theme";
import { PreferredNameField, preferredNameProblem, ProductText } from "@/ui/kit";
import { TimeZoneButton } from "@/ui/pickers/timeZones/TimeZoneButton";
import { LegacyBrandHeading, StepPage } from "./parts";

type LegacyProfileStepProps = {
  preferredName: string;
  timeZone: string;
  onPreferredNameChange: (name: string) => void;
  onOpenTimeZone: () => void;
  onContinue: () => void;
};

export function LegacyProfileStep(props: LegacyProfileStepProps) {
  const { preferredName, timeZone, onPreferredNameChange, onOpenTimeZone, onContinue } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const knownName = useAppStore(({ me, legacyDisplayName }) => me?.preferredName || legacyDisplayName);
  const problem = preferredNameProblem(preferredName, knownName);
  return (
    <StepPage
      title={t("onboarding.legacy.confirmProfile")}
      place="1 / 3"
      button={{
        label: t("onboarding.legacy.continueToConfirmPreferences"),
        disabled: problem !== "",
        onPress: onContinue,
      }}
    >
      <LegacyBrandHeading
        title={t("onboarding.legacy.welcomeAgain")}
        description={t("onboarding.legacy.profileIntro")}
      />
      <View className="gap-2">
        <View className="flex-row items-center justify-between gap-3">
          <ProductText role="label" className="shrink">
            {t("onboarding.legacy.confirmName")}
          </ProductText>
          <ProductText role="caption" style={{ color: colors.success }}>
            {t("onboarding.legacy.importedFromAccount")}
          </ProductText>
        </View>
        <PreferredNameField
          accessibilityLabel={t("onboarding.legacy.confirmName")}
          placeholder={t("onboarding.preferredNamePlaceholder")}
          value={preferredName}
          onChangeText={onPreferredNameChange}
          known={knownName}
          error={problem}
        />
        <ProductText role="caption" tone="muted">
          {t("onboarding.legacy.nameHint")}
        </ProductText>
      </View>
      <View className="gap-2">
        <ProductText role="label">{t("onboarding.timeZone")}</ProductText>
        <ProductText role="caption" tone="secondary">
          {t("onboarding.timeZoneHint")}
        </ProductText>
        <TimeZoneButton timeZone={timeZone} accessibilityLabel={t("timeZone.select")} onPress={onOpenTimeZone} />
      </View>
    </StepPage>
  );
}
