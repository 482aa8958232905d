import { router, type Href } from "expo-router";
import { useEffect, useState } from "react";
import { Pressable } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings, waitForClientSettings } from "@/core/settings/clientSettings";
import { ProductText } from "@/presentation/kit";
import { AgreementPage } from "./AgreementPage";

/** The server publishes this text, so that it can change without an update of the app. */
export function PrivacyStatementPage() {
  const { t, language } = useTranslation();
  const statement = useClientSettings(({ values }) => values.privacyStatement);
  const ready = useClientSettings((state) => state.ready);
  const generation = useClientSettings((state) => state.generation);
  const [attempt, setAttempt] = useState(0);
  const [failed, setFailed] = useState(false);

  useEffect(() => {
    let current = true;
    setFailed(false);
    waitForClientSettings().catch(() => current && setFailed(true));
    return () => {
      current = false;
    };
  }, [generation, attempt]);

  const text = language === "zh-CN" ? statement.zh : statement.en;
  const standIn = t(ready || failed ? "settings.privacyStatementUnavailable" : "common.loading");
  return (
    <AgreementPage content={text || standIn} onLinkPress={openInApp}>
      {!ready && failed && (
        <Pressable
          accessibilityRole="button"
          onPress={() => setAttempt(attempt + 1)}
          className="min-h-11 justify-center self-start active:opacity-65"
        >
          <ProductText role="label" tone="accent">
            {t("common.retry")}
          </ProductText>
        </Pressable>
      )}
    </AgreementPage>
  );
}

/** The statement names the privacy policy, which the app has itself. */
function openInApp(address: string): boolean {
  if (address !== "/privacy") return true;
  router.push("/privacy" as Href);
  return false;
}
