import { useState } from "react";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { TextEditBottomSheet } from "@/ui/input";
import { UnsavedQuestion } from "@/ui/sheets";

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
  const [draft, setDraft] = useState(value);
  const guard = useLeaveGuard(draft !== value);
  const leave = () => {
    onClose();
    guard.leave(() => undefined);
  };
  return (
    <TextEditBottomSheet
      {...sheet}
      visible
      value={value}
      onDraftChange={setDraft}
      onClose={() => (guard.isAsking ? guard.stay() : guard.ask(onClose))}
      overlay={guard.isAsking && <UnsavedQuestion onStay={guard.stay} onLeave={leave} />}
    />
  );
}
