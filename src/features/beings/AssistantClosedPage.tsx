import { useTranslation } from "@/core/i18n";
import { useSettingsArrival } from "@/core/settings/useSettingsArrival";
import { LoadFailure, Loading, ProductHeader, ProductPage, useGoBack } from "@/ui/kit";
import { MessagePage } from "./MessagePage";

/**
 * Shown instead of the assistant's own pages, if the user may not edit it or the app doesn't know yet whether they may.
 */
export function AssistantClosedPage({ title }: { title: string }) {
  const { t } = useTranslation();
  const goBack = useGoBack("/beings");
  const { isReady, hasFailed, retry } = useSettingsArrival();
  if (isReady) return <MessagePage title={title} message={t("errors.server.being.assistantEditForbidden")} />;
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={goBack} />
      {hasFailed ? <LoadFailure text={t("being.assistantUnknown")} onRetry={retry} /> : <Loading />}
    </ProductPage>
  );
}
