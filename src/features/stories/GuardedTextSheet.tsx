import { useState } from "react";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { TextEditBottomSheet } from "@/ui/input";
import { UnsavedQuestion } from "@/ui/page";

type GuardedTextSheetProps = {
  value: string;
  /** What was typed before, if it is still to be saved. */
  typed?: string;
  /** It can be closed without a question: what is on its way isn't given up. */
  isSaving?: boolean;
  title: string;
  contentLabel: string;
  confirmLabel: string;
  allowEmpty?: boolean;
  disabled?: boolean;
  onConfirm: (text: string) => unknown;
  onClose: () => void;
};

/** Edits a text, and asks before a changed one is given up. */
export function GuardedTextSheet({ value, typed = value, isSaving, onClose, ...sheet }: GuardedTextSheetProps) {
  const [draft, setDraft] = useState(typed);
  const guard = useLeaveGuard(draft !== value && !isSaving);
  const leave = () => {
    onClose();
    guard.leave(() => undefined);
  };
  return (
    <TextEditBottomSheet
      {...sheet}
      visible
      value={typed}
      onDraftChange={setDraft}
      onClose={() => (guard.isAsking ? guard.stay() : guard.ask(onClose))}
      overlay={guard.isAsking && <UnsavedQuestion onStay={guard.stay} onLeave={leave} />}
    />
  );
}
