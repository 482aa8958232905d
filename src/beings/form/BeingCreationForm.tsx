import type { ComponentProps, ReactNode } from "react";
import { useTranslation } from "@/core/i18n";
import { PageFooter, PrimaryButton, ProductHeader, ScrollArea } from "@/ui/kit";
import { BeingIdentityEditor } from "./BeingIdentityEditor";

type BeingCreationFormProps = Omit<ComponentProps<typeof BeingIdentityEditor>, "being" | "disabled"> & {
  submitting: boolean;
  submitLabel: string;
  /** A further condition of the caller. */
  canSubmit?: boolean;
  showHeader?: boolean;
  /** Draws the scrolling page around the identity fields, for forms with a long list below them. */
  renderPage?: (identity: ReactNode) => ReactNode;
  onBack?: () => void;
  onSubmit: () => void;
};

/** The frame of every form that makes a being. */
export function BeingCreationForm(props: BeingCreationFormProps) {
  const {
    submitting,
    submitLabel,
    canSubmit = true,
    showHeader = true,
    renderPage,
    onBack,
    onSubmit,
    ...identity
  } = props;
  const { t } = useTranslation();
  const editor = <BeingIdentityEditor {...identity} disabled={submitting} />;
  return (
    <>
      {showHeader && <ProductHeader title={t("being.newBeing")} onBack={submitting ? undefined : onBack} />}
      {renderPage?.(editor) ?? (
        <ScrollArea
          className="flex-1"
          contentContainerClassName="w-full max-w-[520px] gap-6 self-center px-5 pb-6 pt-2"
        >
          {editor}
        </ScrollArea>
      )}
      <PageFooter plain className="w-full max-w-[520px] self-center px-5 pb-6 pt-3">
        <PrimaryButton
          label={submitting ? t("common.creating") : submitLabel}
          busy={submitting}
          disabled={submitting || !canSubmit || !identity.draft.name.trim()}
          onPress={onSubmit}
        />
      </PageFooter>
    </>
  );
}
