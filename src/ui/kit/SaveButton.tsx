import { useTranslation } from "@/core/i18n";
import { ProductButton } from "./controls";

type SaveButtonProps = { isDirty: boolean; isSaving: boolean; onPress: () => void };

/** Keeps what was changed on a page; stands in its header. */
export function SaveButton({ isDirty, isSaving, onPress }: SaveButtonProps) {
  const { t } = useTranslation();
  return (
    <ProductButton
      compact
      accent
      variant="ghost"
      label={t(isSaving ? "common.saving" : "common.save")}
      action={{ disabled: !isDirty || isSaving, onPress }}
    />
  );
}
