import { useTranslation } from "@/core/i18n";
import { useMarkStartupReady } from "@/core/startupReady";
import { AgreementPage } from "./AgreementPage";

export function TermsPage() {
  const { t } = useTranslation();
  return <AgreementPage content={t("auth.agreements.terms")} />;
}

function PrivacyPage() {
  const { t } = useTranslation();
  return <AgreementPage content={t("auth.agreements.privacy")} />;
}

// A link may open these pages first. No other page would then remove the start-up cover.

export function TermsRoute() {
  useMarkStartupReady(true);
  return <TermsPage />;
}

export function PrivacyRoute() {
  useMarkStartupReady(true);
  return <PrivacyPage />;
}
