import { useNavigation, useRouter } from "expo-router";
import { useWebsiteChatImport } from "@/beings/import/useWebsiteChatImport";
import { showFeedback } from "@/core/feedback/feedback";
import { tellFailure } from "@/core/feedback/tellFailure";
import { useTranslation } from "@/core/i18n";
import { resetShellStack, type RootNavigation } from "@/core/navigation/shellStack";
import { useParameter } from "@/core/navigation/useParameter";
import { ensureCompanionRevision } from "@/data/sync/pullSync";
import { useAppStore } from "@/session/store";
import { LoadFailure, Loading, ProductHeader, ProductPage, useGoBack } from "@/ui/kit";
import { ImportAbandoned } from "./askForImport";
import { ChatImportForm, type ChatImportFormValues } from "./ChatImportForm";
import { importChats } from "./importChats";
import { useChatImportStore } from "./importStores";
import { NothingToImport } from "./NothingToImport";

/** The last look at what comes along, from a file or from the account on the earlier website. */
export function ConfirmImportPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const root = useNavigation<RootNavigation>("/");
  const page = useNavigation();
  const isWebsite = useParameter("source") === "website";
  const goBack = useGoBack(isWebsite ? "/chat" : "/beings/import/chat");
  const website = useWebsiteChatImport(isWebsite);
  const store = useChatImportStore();
  const { file, isSubmitting } = store;
  const conversations = isWebsite ? (website.preview?.conversations ?? []) : store.conversations;
  const selectFile = () => router.replace("/beings/import/chat");

  function sourceOf({ selectedConversationIndexes }: ChatImportFormValues) {
    if (!isWebsite) return file && { fileName: file.name, content: file.content };
    const chosen = conversations.filter(({ index }) => selectedConversationIndexes.includes(index));
    const legacyAccessToken = useAppStore.getState().legacyAccessToken?.trim() ?? "";
    return { website: { legacyAccessToken, chatIds: chosen.map(({ legacyChatId }) => legacyChatId) } };
  }

  async function submit(values: ChatImportFormValues): Promise<void> {
    if (useChatImportStore.getState().isSubmitting) return;
    useChatImportStore.setState({ isSubmitting: true });
    try {
      const answer = await importChats({ ...values, ...sourceOf(values) });
      const { accessToken, userId } = useAppStore.getState();
      const isSynced = await ensureCompanionRevision(accessToken ?? "", answer.requiredRevision).then(
        () => true,
        () => false,
      );
      if (useAppStore.getState().userId !== userId) return;
      if (!isSynced) showFeedback({ kind: "warning", text: t("import.syncPending") });
      const { beingId = "", name: beingName = "" } = answer.being ?? {};
      // A late answer never moves whoever has gone on to something else.
      if (!page.isFocused()) {
        showFeedback({ kind: "success", text: t("import.created", { name: beingName }) });
        if (useChatImportStore.getState().file === file) useChatImportStore.getState().reset();
        return;
      }
      const firstChatId = isSynced ? (answer.firstChat?.chatId ?? "") : "";
      useAppStore.setState({ activeBeingId: (isSynced && beingId) || null, activeChatId: firstChatId || null });
      useChatImportStore.getState().setResult({
        beingId,
        beingName,
        firstChatId,
        chatCount: answer.importedChatCount,
        messageCount: answer.importedMessageCount,
        website: isWebsite,
      });
      resetShellStack(root, "beings/import/done");
    } catch (failure) {
      if (failure instanceof ImportAbandoned) return;
      tellFailure(failure, "import.submitFailed");
    } finally {
      useChatImportStore.setState({ isSubmitting: false });
    }
  }

  const isUnnamed = store.provider === "generic" || store.provider === "model_mapped";
  return (
    <ProductPage>
      <ProductHeader title={t("import.confirmTitle")} onBack={isSubmitting ? undefined : goBack} />
      {isWebsite && !website.preview ? (
        website.error ? (
          <LoadFailure text={website.error} onRetry={website.retry} />
        ) : (
          <Loading text={t("common.loading")} />
        )
      ) : conversations.length === 0 || (!isWebsite && !file) ? (
        <NothingToImport
          text={t(isWebsite ? "import.websiteEmpty" : "import.previewExpired")}
          onSelectAgain={isWebsite ? undefined : selectFile}
        />
      ) : (
        <ChatImportForm
          provider={isWebsite ? "Ostrel" : isUnnamed ? t("common.being") : store.provider}
          conversations={conversations}
          previewToken={isWebsite ? "" : store.previewToken}
          sourceRoles={isWebsite ? [] : store.sourceRoles}
          onSelectFile={isWebsite ? undefined : selectFile}
          submitting={isSubmitting}
          onSubmit={(values) => void submit(values)}
        />
      )}
    </ProductPage>
  );
}
