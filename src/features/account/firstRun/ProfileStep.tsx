import type { ReactNode } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BeingWelcomeArt } from "@/ui/brand/BeingWelcomeArt";
import { BrandTitle } from "@/ui/brand/BrandTitle";
import {
  BeingAvatar,
  PageFooter,
  PreferredNameField,
  ProductPage,
  ProductSurface,
  ProductText,
  ScrollArea,
} from "@/ui/kit";
import { TimeZoneButton, timeZoneText } from "@/ui/pickers/timeZones/TimeZoneButton";
import { OnboardingButton } from "./OnboardingButton";

type ProfileStepProps = {
  loading: boolean;
  preferredName: string;
  timeZone: string;
  onPreferredNameChange: (text: string) => void;
  onOpenTimeZone: () => void;
  onContinue: () => void;
};

export function ProfileStep(props: ProfileStepProps) {
  const { loading, preferredName, timeZone, onPreferredNameChange, onOpenTimeZone, onContinue } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <ProductPage>
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[460px] self-center px-5 pb-3 pt-5">
        <BeingWelcomeArt kind="time" width={190} />
        <BrandTitle size={28} className="mt-4 text-center">
          {t("onboarding.profileHeadline")}
        </BrandTitle>
        <ProductText tone="secondary" className="mt-1 text-center">
          {t("onboarding.profileSubtitle")}
        </ProductText>
        <ProductSurface variant="card" className="mt-6 gap-5 p-5">
          <Question label={t("onboarding.profileNameLabel")} hint={t("onboarding.profileNamePrompt")}>
            <PreferredNameField
              accessibilityLabel={t("onboarding.profileNameLabel")}
              placeholder={t("onboarding.preferredNamePlaceholder")}
              value={preferredName}
              onChangeText={onPreferredNameChange}
              editable={!loading}
              leading={<PresentationIcon name="user" size={18} color={colors.muted} />}
            />
          </Question>
          <Question label={t("onboarding.profileTimeZoneLabel")} hint={t("onboarding.profileTimeZoneHint")}>
            <TimeZoneButton
              timeZone={timeZone}
              accessibilityLabel={`${t("onboarding.profileTimeZoneLabel")}, ${timeZoneText(timeZone)}`}
              disabled={loading}
              onPress={onOpenTimeZone}
            />
          </Question>
          <Greeting name={preferredName.trim() || t("onboarding.defaultPreferredName")} />
        </ProductSurface>
      </ScrollArea>
      <PageFooter plain className="w-full max-w-[460px] self-center px-5 pb-6 pt-3">
        <OnboardingButton
          label={t(loading ? "common.saving" : "onboarding.finishProfile")}
          disabled={loading}
          onPress={onContinue}
        />
        <ProductText role="caption" tone="muted" className="mt-3 text-center">
          {t("onboarding.profileEditHint")}
        </ProductText>
      </PageFooter>
    </ProductPage>
  );
}

function Question({ label, hint, children }: { label: string; hint: string; children: ReactNode }) {
  return (
    <View>
      <ProductText role="label">{label}</ProductText>
      <ProductText role="caption" tone="secondary" className="mb-2">
        {hint}
      </ProductText>
      {children}
    </View>
  );
}

/** Previews how the user's beings will address them in a first message. */
function Greeting({ name }: { name: string }) {
  const { t } = useTranslation();
  return (
    <View>
      <View className="mb-4 flex-row items-center gap-3">
        <View className="h-px flex-1 bg-ostrel-border" />
        <ProductText role="caption" tone="muted">
          {t("onboarding.profilePreviewTitle")}
        </ProductText>
        <View className="h-px flex-1 bg-ostrel-border" />
      </View>
      <View className="flex-row gap-2.5">
        <BeingAvatar name="Ostrel" fallback="brand" size={36} shape="circle" />
        <View className="shrink items-start">
          <View className="flex-row items-baseline gap-2">
            <ProductText role="label" style={{ fontSize: 13, lineHeight: 20 }}>
              Ostrel
            </ProductText>
            <ProductText role="caption" tone="muted">
              {t("onboarding.profilePreviewTime")}
            </ProductText>
          </View>
          <View className="mt-1 rounded-2xl rounded-tl-md bg-ostrel-soft px-3.5 py-2.5">
            <ProductText>{t("onboarding.profilePreviewMessage", { name })}</ProductText>
          </View>
        </View>
      </View>
    </View>
  );
}
