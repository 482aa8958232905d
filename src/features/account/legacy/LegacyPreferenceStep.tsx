import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { chosenImage, type ImageEdit } from "@/session/account/imageEdits";
import { ProductText, ProductTextField, UserAvatarSettingEntry } from "@/ui/kit";
import { LegacyBrandHeading, StepPage } from "./parts";

type LegacyPreferenceStepProps = {
  userAvatar: ImageEdit;
  preferredName: string;
  preferenceText: string;
  onPreferenceTextChange: (text: string) => void;
  onOpenUserAvatar: () => void;
  continueLabel: string;
  onContinue: () => void;
};

export function LegacyPreferenceStep(props: LegacyPreferenceStepProps) {
  const { userAvatar, preferredName, preferenceText, onPreferenceTextChange, onOpenUserAvatar } = props;
  const { t } = useTranslation();
  return (
    <StepPage
      title={t("onboarding.legacy.confirmPreferences")}
      place="2 / 3"
      button={{ label: props.continueLabel, onPress: props.onContinue }}
    >
      <LegacyBrandHeading
        title={t("onboarding.legacy.waitingForYou")}
        description={t("onboarding.legacy.preferencesIntro")}
      />
      <UserAvatarSettingEntry
        previewUri={chosenImage(userAvatar)?.uri}
        label={preferredName}
        onPress={onOpenUserAvatar}
      />
      <View className="gap-2">
        <ProductTextField
          label={`${t("onboarding.preferences")} · ${t("onboarding.optionalHint")}`}
          placeholder={t("onboarding.preferencesPlaceholder")}
          value={preferenceText}
          onChangeText={onPreferenceTextChange}
          multiline
          style={{ minHeight: 110, textAlignVertical: "top" }}
        />
        <ProductText role="caption" tone="muted">
          {t("onboarding.legacy.preferencesHint")}
        </ProductText>
      </View>
    </StepPage>
  );
}
