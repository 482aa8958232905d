import type { ReactNode } from "react";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";

/** Whether the server lets people design skins of their own; it does unless it says otherwise. */
export const isStudioOpen = () => useClientSettings.getState().values.contact.showSkinStudioEntry !== false;
export const useStudioOpen = () => useClientSettings(({ values }) => values.contact.showSkinStudioEntry !== false);

/**
 * Shows a page about skins only while the studio is open. The system's look and the presets (`system`) are always
 * available.
 */
export function SkinStudioAccess({ system = false, children }: { system?: boolean; children?: ReactNode }) {
  const { t } = useTranslation();
  const goBack = useGoBack("/skins");
  const isOpen = useStudioOpen();
  if (system || isOpen) return children;
  return (
    <ProductPage>
      <ProductHeader title={t("skinStudio.title")} onBack={goBack} />
      <ProductText tone="secondary" className="p-6 text-center">
        {t("skinStudio.accessDisabled")}
      </ProductText>
    </ProductPage>
  );
}
