import type { ComponentProps } from "react";
import { BeingCreationForm } from "@/beings/form/BeingCreationForm";
import { ChatImportSelection } from "@/beings/websiteChats/ChatImportSelection";
import { useTranslation } from "@/core/i18n";
import { LoadFailure, Loading, ProductPage, ProductText } from "@/ui/kit";
import type { useWebsiteChats } from "./useWebsiteChats";

type LegacyBeingStepProps = Pick<
  ComponentProps<typeof BeingCreationForm>,
  "draft" | "onChange" | "recovery" | "onBack" | "onSubmit"
> & {
  /** Absent when the user doesn't import chats from the website. */
  chats?: ReturnType<typeof useWebsiteChats>;
  isSaving: boolean;
};

/** Makes the user's first being, which receives the chats from the earlier website. */
export function LegacyBeingStep({ chats, isSaving, ...form }: LegacyBeingStepProps) {
  const { t } = useTranslation();
  return (
    <ProductPage>
      <BeingCreationForm
        {...form}
        showProactiveFrequency={false}
        submitting={isSaving}
        submitLabel={t("being.start.detail.start")}
        canSubmit={!chats || chats.isDecided}
        renderPage={
          chats &&
          ((identity) => (
            <ChatImportSelection
              header={
                <>
                  {identity}
                  {chats.error ? (
                    <LoadFailure inline text={chats.error} onRetry={chats.retry} />
                  ) : !chats.preview ? (
                    <Loading text={t("common.loading")} />
                  ) : chats.conversations.length === 0 ? (
                    <ProductText tone="secondary">{t("import.websiteEmpty")}</ProductText>
                  ) : null}
                </>
              }
              conversations={chats.conversations}
              selected={chats.selected}
              disabled={isSaving}
              onChange={chats.select}
            />
          ))
        }
      />
    </ProductPage>
  );
}
