import { useTranslation } from "@/core/i18n";
import { ConfirmDialog } from "@/ui/sheets";

type DiscardDialogProps = { visible: boolean; onStay: () => void; onDiscard: () => void };

export function DiscardDialog({ visible, onStay, onDiscard }: DiscardDialogProps) {
  const { t } = useTranslation();
  return (
    <ConfirmDialog
      visible={visible}
      title={t("settings.unsavedTitle")}
      message={t("roleplay.unsavedText")}
      confirmLabel={t("beingSkills.discard")}
      onCancel={onStay}
      onConfirm={onDiscard}
    />
  );
}
