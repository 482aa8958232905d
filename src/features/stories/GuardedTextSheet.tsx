import { useState } from "react";
import { useTranslation } from "@/core/i18n";
import { TextEditBottomSheet } from "@/ui/input";
import { ConfirmDialogContent } from "@/ui/sheets";

type GuardedTextSheetProps = {
  value: string;
  title: string;
  contentLabel: string;
  confirmLabel: string;
  allowEmpty?: boolean;
  disabled?: boolean;
  onConfirm: (text: string) => unknown;
  onClose: () => void;
};

/** Edits a text, and asks before a changed one is given up. */
export function GuardedTextSheet({ value, onClose, ...sheet }: GuardedTextSheetProps) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(value);
  const [isAsking, setAsking] = useState(false);
  return (
    <TextEditBottomSheet
      {...sheet}
      visible
      value={value}
      onDraftChange={setDraft}
      onClose={() => {
        if (isAsking) setAsking(false);
        else if (draft !== value) setAsking(true);
        else onClose();
      }}
      overlay={
        isAsking && (
          <ConfirmDialogContent
            title={t("settings.unsavedTitle")}
            message={t("roleplay.unsavedText")}
            confirmLabel={t("beingSkills.discard")}
            onCancel={() => setAsking(false)}
            onConfirm={onClose}
          />
        )
      }
    />
  );
}
