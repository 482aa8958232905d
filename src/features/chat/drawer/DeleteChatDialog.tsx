/*
 * Confirms the deletion of one chat and hands `onClose` to `deleteChat` instead of calling it on
 * confirmation. Both buttons are disabled while the promise is pending, so that the deletion isn't
 * started twice or cancelled halfway.
 */
import { useState } from "react";
import { useTranslation } from "@/core/i18n";
import type { ChatSummary } from "@/data/projections/chats";
import { ConfirmDialog } from "@/ui/sheets";
import { deleteChat } from "./chatOperations";

/** Asks before a chat is deleted, and stays open for another try when it couldn't be. */
export function DeleteChatDialog({ chat, onClose }: { chat: ChatSummary; onClose: () => void }) {
  const { t } = useTranslation();
  const [deleting, setDeleting] = useState(false);
  return (
    <ConfirmDialog
      visible
      variant="destructive"
      title={t("chat.deleteConversation")}
      message={t("chat.deleteConversationWarning", { title: chat.title || chat.beingName })}
      confirmLabel={t("common.delete")}
      confirmDisabled={deleting}
      cancelDisabled={deleting}
      onCancel={onClose}
      onConfirm={() => {
        setDeleting(true);
        // `finally` enables the buttons again whichever way the promise settles.
        void deleteChat(chat.chatId, onClose).finally(() => setDeleting(false));
      }}
    />
  );
}
