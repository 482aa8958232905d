import { router } from "expo-router";
import { useEffect, useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings, waitForClientSettings } from "@/core/settings/clientSettings";
import { ProductButton } from "@/presentation/kit";
import { AgreementPage } from "./AgreementPage";

/** The server publishes this text, so that it can change without an update of the app. */
export function PrivacyStatementPage() {
  const { t, language } = useTranslation();
  const statement = useClientSettings(({ values }) => values.privacyStatement);
  const ready = useClientSettings((state) => state.ready);
  const generation = useClientSettings((state) => state.generation);
  const [attempt, setAttempt] = useState(0);
  const wait = `${generation}:${attempt}`;
  const [failedWait, setFailedWait] = useState("");
  const failed = failedWait === wait;
  useEffect(() => {
    let current = true;
    waitForClientSettings().catch(() => current && setFailedWait(wait));
    return () => {
      current = false;
    };
  }, [wait]);

  const text = language === "zh-CN" ? statement.zh : statement.en;
  const standIn = t(ready || failed ? "settings.privacyStatementUnavailable" : "common.loading");
  return (
    <AgreementPage content={text || standIn} onLinkPress={openInApp}>
      {!ready && failed && (
        <View className="items-start">
          <ProductButton
            label={t("common.retry")}
            variant="secondary"
            compact
            action={{ onPress: () => setAttempt(attempt + 1) }}
          />
        </View>
      )}
    </AgreementPage>
  );
}

/** The statement names the privacy policy, which the app has itself. */
function openInApp(address: string): boolean {
  if (address !== "/privacy") return true;
  router.navigate("/privacy");
  return false;
}
