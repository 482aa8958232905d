import { useRouter } from "expo-router";
import { useTranslation } from "@/core/i18n";
import { ProductHeader, ProductPage, ProductText, ScrollArea, useGoBack } from "@/ui/kit";
import { ImportEntryCard } from "./ImportEntryCard";

/** Lets the user choose what to import: chats or a character. */
export function ImportBeingPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/beings");
  return (
    <ProductPage>
      <ProductHeader title={t("import.title")} onBack={goBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-4 self-center px-5 pb-10 pt-2">
        <ProductText tone="secondary">{t("import.entry.intro")}</ProductText>
        <ImportEntryCard
          icon="message-square"
          title={t("import.entry.chatTitle")}
          description={t("import.entry.chatDescription")}
          fileTypes={t("import.entry.chatFileTypes")}
          onPress={() => router.navigate("/beings/import/chat")}
        />
        <ImportEntryCard
          icon="user-plus"
          title={t("import.entry.personaTitle")}
          description={t("import.entry.personaDescription")}
          fileTypes={t("import.entry.personaFileTypes")}
          onPress={() => router.navigate("/beings/import/persona")}
        />
        <ProductText role="caption" tone="muted" className="text-center">
          {t("import.entry.chooseHint")}
        </ProductText>
      </ScrollArea>
    </ProductPage>
  );
}
