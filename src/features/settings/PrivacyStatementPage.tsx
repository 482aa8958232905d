import { router } from "expo-router";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useSettingsArrival } from "@/core/settings/useSettingsArrival";
import { LoadFailure } from "@/ui/kit";
import { AgreementPage } from "./AgreementPage";

/** The server publishes this text, so that it can change without an update of the app. */
export function PrivacyStatementPage() {
  const { t, language } = useTranslation();
  const statement = useClientSettings(({ values }) => values.privacyStatement);
  const { isReady, hasFailed, retry } = useSettingsArrival();
  const text = language === "zh-CN" ? statement.zh : statement.en;
  const standIn = isReady ? t("settings.privacyStatementUnavailable") : hasFailed ? "" : t("common.loading");
  return (
    <AgreementPage content={text || standIn} onLinkPress={openInApp}>
      {hasFailed && <LoadFailure inline text={t("settings.privacyStatementUnavailable")} onRetry={retry} />}
    </AgreementPage>
  );
}

/** The statement links to the privacy policy, which is a page of the app. */
function openInApp(address: string): boolean {
  if (address !== "/privacy") return true;
  router.navigate("/privacy");
  return false;
}
