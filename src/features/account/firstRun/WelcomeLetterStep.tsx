import { useTranslation } from "@/core/i18n";
import { OnboardingLetterPage } from "./OnboardingLetterPage";

export function WelcomeLetterStep({ onContinue }: { onContinue: () => void }) {
  const { t } = useTranslation();
  return (
    <OnboardingLetterPage
      headerTitle={t("onboarding.letterTitle")}
      heading={t("onboarding.letterHeading")}
      paragraphs={[
        t("onboarding.letterParagraphOne"),
        t("onboarding.letterParagraphTwo"),
        t("onboarding.letterParagraphThree"),
      ]}
      signature={t("onboarding.letterSignature")}
      continueLabel={t("common.continue")}
      onContinue={onContinue}
    />
  );
}
