import { useState } from "react";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { TextEditBottomSheet } from "@/ui/input/TextEditBottomSheet";

type ChatMessageEditModalProps = {
  item: ChatMessage;
  visible: boolean;
  /** A later message of the same speaker exists. */
  isHistorical: boolean;
  mutationsDisabled: boolean;
  /** Called when the edit is cancelled or done. */
  onClose: () => void;
  /** The user has confirmed the new text. */
  onSubmitted: () => void;
  /** Answers whether the message was changed. */
  onUpdateMessage: (id: string, text: string, role: ChatMessage["role"], isHistorical: boolean) => Promise<boolean>;
};

/**
 * Edits the text of a message. The sheet closes while the change is being saved, and opens again with the new text if
 * that fails.
 */
export function ChatMessageEditModal(props: ChatMessageEditModalProps) {
  const { item, visible, isHistorical, mutationsDisabled, onClose, onSubmitted, onUpdateMessage } = props;
  const { t } = useTranslation();
  const [updating, setUpdating] = useState(false);
  const isMounted = useIsMounted();

  const confirm = async (text: string) => {
    setUpdating(true);
    onSubmitted();
    const updated = await onUpdateMessage(item.id, text.trim(), item.role, isHistorical);
    if (!isMounted()) return;
    if (updated) onClose();
    setUpdating(false);
  };
  return (
    <TextEditBottomSheet
      visible={visible && !updating}
      value={item.text}
      title={t("message.edit")}
      contentLabel={t("message.content")}
      confirmLabel={t(item.role === "user" && !isHistorical ? "message.confirmAndSend" : "message.confirm")}
      disabled={mutationsDisabled}
      onClose={onClose}
      onConfirm={confirm}
    />
  );
}
