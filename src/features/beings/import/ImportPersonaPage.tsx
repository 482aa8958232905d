import { useTranslation } from "@/core/i18n";
import { ProductHeader, ProductPage, useGoBack } from "@/ui/kit";
import { ImportPersonaContent } from "./ImportPersonaContent";

export function ImportPersonaPage() {
  const { t } = useTranslation();
  const goBack = useGoBack("/beings/import");
  return (
    <ProductPage>
      <ProductHeader title={t("import.persona.title")} onBack={goBack} />
      <ImportPersonaContent />
    </ProductPage>
  );
}
