import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { BeingCreationForm } from "@/beings/form/BeingCreationForm";
import type { BeingEdits } from "@/beings/form/beingEdits";
import { useImageRecovery } from "@/beings/form/imageRecovery";
import { useTranslation } from "@/core/i18n";
import { useBeingCreation } from "@/session/newBeing";
import { ProductPage, useGoBack } from "@/ui/kit";

export const NewBeingPage = () => (
  <ProductPage>
    <NewBeingContent />
  </ProductPage>
);

type NewBeingContentProps = {
  /** Within a page that has a header of its own. */
  embedded?: boolean;
  /** Where the user came from, in place of the page's own parameter. */
  source?: string;
};

/** Makes a being from nothing but what the user tells of them. */
export function NewBeingContent({ embedded = false, source: given }: NewBeingContentProps) {
  const { t } = useTranslation();
  const params = useLocalSearchParams<{ source?: string }>();
  const source = given ?? params.source;
  const goBack = useGoBack({ pathname: "/beings", params: { source } });
  const [edits, setEdits] = useState<BeingEdits>({});
  const change = (more: BeingEdits) => setEdits((current) => ({ ...current, ...more }));
  const recovery = useImageRecovery({ beingId: "", source, edits, onRestore: change });
  const creation = useBeingCreation(source);
  const draft = { name: "", description: "", instruction: "", ...edits };
  const { name, description, instruction: customInstruction, avatar, chatBackground } = draft;
  return (
    <BeingCreationForm
      draft={draft}
      onChange={change}
      recovery={recovery}
      submitting={creation.isCreating}
      error={creation.error}
      onDismissError={creation.dismissError}
      submitLabel={t("being.start.detail.start")}
      showHeader={!embedded}
      onBack={goBack}
      onSubmit={() => void creation.create({ name, description, customInstruction, avatar, chatBackground })}
    />
  );
}
