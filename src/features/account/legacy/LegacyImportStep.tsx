import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { IconBadge, ProductSurface, ProductText } from "@/ui/kit";
import { LegacyBrandHeading, LegacyImportOption, StepPage } from "./parts";

type LegacyImportStepProps = {
  importHistory: boolean;
  onImportHistoryChange: (importHistory: boolean) => void;
  onBack: () => void;
  onContinue: () => void;
  loading: boolean;
};

export function LegacyImportStep(props: LegacyImportStepProps) {
  const { importHistory, onImportHistoryChange, onBack, onContinue, loading } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <StepPage
      title={t("onboarding.legacy.importTitle")}
      place="3 / 3"
      onBack={loading ? undefined : onBack}
      button={{ label: t(loading ? "import.submitting" : "common.continue"), disabled: loading, onPress: onContinue }}
    >
      <View className="items-center">
        <IconBadge name="download" size={64} />
      </View>
      <LegacyBrandHeading
        title={t("onboarding.legacy.importQuestion")}
        description={t("onboarding.legacy.importIntro")}
      />
      <View role="radiogroup" aria-label={t("onboarding.legacy.importQuestion")} className="gap-3">
        <LegacyImportOption
          selected={importHistory}
          disabled={loading}
          title={t("onboarding.legacy.importOption")}
          description={t("onboarding.legacy.importOptionDescription")}
          onPress={() => onImportHistoryChange(true)}
        />
        <LegacyImportOption
          selected={!importHistory}
          disabled={loading}
          title={t("onboarding.legacy.skipImport")}
          description={t("onboarding.legacy.skipImportDescription")}
          onPress={() => onImportHistoryChange(false)}
        />
      </View>
      <ProductSurface className="flex-row gap-3 rounded-2xl p-4">
        <PresentationIcon name="shield" size={18} color={colors.accent} />
        <View className="flex-1 gap-0.5">
          <ProductText role="label">{t("onboarding.legacy.originalUnchanged")}</ProductText>
          <ProductText role="caption" tone="secondary">
            {t("onboarding.legacy.originalUnchangedDescription")}
          </ProductText>
        </View>
      </ProductSurface>
    </StepPage>
  );
}
