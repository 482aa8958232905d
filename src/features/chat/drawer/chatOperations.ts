import { exportChatAsZip } from "@/conversation/messages/export";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { ensureCompanionRevision } from "@/data/sync/pullSync";
import { useAppStore } from "@/session/store";

type Client = ReturnType<typeof getCompanionClient>;

type Change = {
  send: (client: Client) => Promise<{ requiredRevision: bigint }>;
  /** The server has done it; the device may still lack the result. */
  onAccepted: () => void;
  failedKey: string;
  offlineKey: string;
};

/** Asks the server for a change and waits until the device has it. Failures become toasts. */
async function change({ send, onAccepted, failedKey, offlineKey }: Change): Promise<void> {
  const guard = currentSession();
  const accessToken = useAppStore.getState().accessToken?.trim();
  if (!accessToken) {
    showFeedback({ kind: "error", text: t("errors.local.serverUnavailable") });
    return;
  }
  let requiredRevision: bigint;
  try {
    ({ requiredRevision } = await send(getCompanionClient({ accessToken })));
  } catch (failure) {
    if (guard.holds()) showFeedback({ kind: "error", text: companionRPCErrorMessage(failure, failedKey) });
    return;
  }
  if (!guard.holds()) return;
  onAccepted();
  await ensureCompanionRevision(accessToken, requiredRevision).catch(() => {
    if (guard.holds()) showFeedback({ kind: "info", text: t(offlineKey) });
  });
}

export const renameChat = (chatId: string, title: string, onAccepted: () => void) =>
  change({
    send: (client) => client.renameChat({ chatId, title: title.trim() }),
    onAccepted,
    failedKey: "errors.operations.renameChatFailed",
    offlineKey: "chat.conversationRenamedOffline",
  });

export const copyChat = (chatId: string, onAccepted: () => void) =>
  change({
    send: (client) => client.copyChat({ chatId }),
    onAccepted,
    failedKey: "errors.operations.copyChatFailed",
    offlineKey: "chat.conversationCopiedOffline",
  });

/** Hands the chat to the share sheet as an archive. */
export async function downloadChat(chatId: string): Promise<void> {
  const guard = currentSession();
  try {
    await exportChatAsZip(useAppStore.getState().accessToken ?? "", chatId);
  } catch (failure) {
    if (!guard.holds()) return;
    const attachmentMissing = failure instanceof Error && failure.message === "attachment_download_failed";
    const text = attachmentMissing
      ? t("errors.local.exportAttachmentDownloadFailed")
      : companionRPCErrorMessage(failure, "errors.operations.exportChatFailed");
    showFeedback({ kind: "error", text });
  }
}
