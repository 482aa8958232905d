import { useTranslation } from "@/core/i18n";
import { ConfirmDialog, ConfirmDialogContent } from "../sheets";

type UnsavedQuestionProps = { onStay: () => void; onLeave: () => void };

type UnsavedDialogProps = UnsavedQuestionProps & {
  visible: boolean;
  isSaving?: boolean;
  /** Saves and leaves, where one press can do both. */
  onSave?: () => void;
  canSave?: boolean;
};

/** Asks a user who leaves a form what to do with the unsaved changes. */
export function UnsavedDialog(props: UnsavedDialogProps) {
  const { visible, isSaving, onStay: onCancel, onLeave, onSave, canSave = true } = props;
  const { t } = useTranslation();
  const texts = useQuestionTexts(isSaving);
  if (!onSave) {
    const confirmLabel = t(isSaving ? "common.leave" : "common.discard");
    return <ConfirmDialog {...texts} {...{ visible, onCancel, confirmLabel }} onConfirm={onLeave} />;
  }
  return (
    <ConfirmDialog
      {...texts}
      {...{ visible, onCancel }}
      variant="normal"
      confirmLabel={t(isSaving ? "common.saving" : "common.saveAndLeave")}
      confirmDisabled={isSaving || !canSave}
      secondaryLabel={t(isSaving ? "common.leave" : "common.leaveUnsaved")}
      onConfirm={onSave}
      onSecondary={onLeave}
    />
  );
}

/** The same question within a sheet or window of its own. */
export function UnsavedQuestion({ onStay, onLeave }: UnsavedQuestionProps) {
  const { t } = useTranslation();
  const confirmLabel = t("common.discard");
  return <ConfirmDialogContent {...useQuestionTexts()} {...{ confirmLabel }} onCancel={onStay} onConfirm={onLeave} />;
}

function useQuestionTexts(isSaving = false) {
  const { t } = useTranslation();
  return {
    variant: "destructive" as const,
    title: t("common.unsavedTitle"),
    message: t(isSaving ? "common.saveGoesOn" : "common.unsavedText"),
    cancelLabel: t("common.keepEditing"),
  };
}
