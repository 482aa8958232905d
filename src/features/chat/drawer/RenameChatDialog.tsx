import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import type { ChatSummary } from "@/data/projections/chats";
import { ProductTextField } from "@/ui/kit";
import { ConfirmDialogContent, KeyboardAwareModal } from "@/ui/sheets";
import { renameChat } from "./chatOperations";

/** Stays open with the typed name until the server has taken it. */
export function RenameChatDialog({ chat, onClose }: { chat: ChatSummary; onClose: () => void }) {
  const { t } = useTranslation();
  const [title, setTitle] = useState(chat.title);
  const [saving, setSaving] = useState(false);
  const isMounted = useIsMounted();
  const canSave = !saving && title.trim() !== "";

  const save = async () => {
    if (!canSave) return;
    if (title.trim() === chat.title) return onClose();
    setSaving(true);
    // If the user has cancelled in the meantime, `onClose` would close the dialog of another chat.
    await renameChat(chat.chatId, title, () => isMounted() && onClose());
    setSaving(false);
  };
  return (
    <KeyboardAwareModal
      visible
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
    >
      <ConfirmDialogContent
        title={t("chat.renameConversation")}
        confirmLabel={t(saving ? "common.saving" : "common.save")}
        confirmDisabled={!canSave}
        onCancel={onClose}
        onConfirm={() => void save()}
      >
        <View className="mt-4">
          <ProductTextField
            autoFocus
            selectTextOnFocus
            accessibilityLabel={t("chat.conversationName")}
            placeholder={chat.beingName}
            value={title}
            onChangeText={setTitle}
            editable={!saving}
            returnKeyType="done"
            onSubmitEditing={() => void save()}
          />
        </View>
      </ConfirmDialogContent>
    </KeyboardAwareModal>
  );
}
