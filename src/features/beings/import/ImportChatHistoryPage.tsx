import { useRouter } from "expo-router";
import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import { companionRPCErrorReason } from "@/core/rpc/failureTexts";
import { clearChatImportPickerRecoveryDraft, saveChatImportPickerRecoveryDraft } from "@/data/pickerRecovery";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import {
  PrimaryButton,
  ProductDisclosure,
  ProductHeader,
  ProductPage,
  ProductText,
  ScrollArea,
  useGoBack,
} from "@/ui/kit";
import { isChatHistoryExportFileType } from "@/ui/pickers";
import { askForImport, uploadPatience } from "./askForImport";
import { Choices } from "./Choices";
import { chatExportSources, exportGuideOf } from "./exportSources";
import { readImportLimit, useImportLimit } from "./importLimits";
import { chatReading, useChatImportStore, usePersonaImportStore, type ChatImportFile } from "./importStores";
import { previewPersonaDraft } from "./personaDraft";
import { ReadFile } from "./ReadFile";
import { useFileImport } from "./useFileImport";

/** Takes an export of chats from another product to the server, which tells what is in it. */
export function ImportChatHistoryPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const goBack = useGoBack("/beings/import");
  const given = useParameter("source");
  const [source, setSource] = useState(given || "ChatGPT");
  const [lastGiven, setLastGiven] = useState(given);
  if (given !== lastGiven) {
    setLastGiven(given);
    if (given) setSource(given);
  }
  const isFallback = useChatImportStore((state) => state.isFallback);
  const read = useChatImportStore(({ file, conversations }) => (conversations.length > 0 ? file : undefined));
  const size = useImportLimit("chat");

  const { isBusy, error, chooseFile } = useFileImport({
    reading: chatReading,
    readLimit: () => readImportLimit("chat"),
    accepts: isChatHistoryExportFileType,
    typeUnsupported: "import.chatTypeUnsupported",
    parseFailed: "import.parseFailed",
    around: {
      before: () => saveChatImportPickerRecoveryDraft({ userId: useAppStore.getState().userId ?? "", source }),
      async after() {
        useChatImportStore.setState({ isFallback: false });
        await clearChatImportPickerRecoveryDraft();
      },
    },
    async read(file) {
      const preview = await previewOf(file);
      if (preview) useChatImportStore.getState().setPreview({ file, ...preview });
      else await readPersona(file);
      return preview ? "/beings/import/confirm" : "/beings/import/persona-confirm";
    },
  });

  async function previewOf({ name: fileName, content }: ChatImportFile) {
    const request = { fileName, content, allowMissingAttachments: true, allowModelMapping: true };
    try {
      const answer = await askForImport((client) => client.previewChatImport(request), uploadPatience(content));
      const { provider, conversations, previewToken, sourceRoles } = answer;
      return { provider, conversations, previewToken, sourceRoles };
    } catch (failure) {
      if (companionRPCErrorReason(failure) === "chatImport.personaFallback") return undefined;
      throw failure;
    }
  }

  /** No chats in it: perhaps it tells of a character. */
  async function readPersona({ name, content }: ChatImportFile): Promise<void> {
    useChatImportStore.setState({ isFallback: true });
    const draft = await previewPersonaDraft(name, content);
    useChatImportStore.getState().reset();
    usePersonaImportStore.getState().setDraft({ ...draft, fromChat: true });
  }

  const nameOf = (name: string) => (name === "other" ? t("import.otherAI") : name);
  const busyLabel = t(isFallback ? "import.personaFallbackLoading" : "import.parsing");
  return (
    <ProductPage>
      <ProductHeader title={t("import.chatTitle")} onBack={goBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-4 self-center px-5 pb-6 pt-2">
        <View className="gap-1">
          <ProductText role="heading">{t("import.previewIntro")}</ProductText>
          <ProductText tone="secondary">{t("import.nativeExportDescription")}</ProductText>
        </View>
        {read && !isBusy && <ReadFile name={read.name} page="/beings/import/confirm" />}
        <Choices
          title={t("import.selectSource")}
          choices={chatExportSources.map(({ name, icon }) => ({
            key: name,
            label: nameOf(name),
            leading: <PresentationIcon name={icon} size={18} color={colors.accent} />,
            chosen: name === source,
            onPress: () => setSource(name),
          }))}
        />
        <ProductDisclosure key={source} title={t("import.howToExportFrom", { source: nameOf(source) })}>
          <ProductText tone="secondary" className="pb-2">
            {t(exportGuideOf(source))}
          </ProductText>
        </ProductDisclosure>
        <View className="gap-1">
          <ProductText role="caption" tone="muted">
            {t("import.fileHint", { size })}
          </ProductText>
          <ProductText role="caption" tone="muted">
            {t("import.personaFallbackHint")}
          </ProductText>
          <Pressable
            accessibilityRole="link"
            onPress={() => router.navigate("/beings/import/persona")}
            className="min-h-11 justify-center active:opacity-65"
          >
            <ProductText role="label" tone="accent">
              {t("import.personaRedirectHint")}
            </ProductText>
          </Pressable>
        </View>
      </ScrollArea>
      <View className="w-full max-w-[520px] gap-2 self-center px-5 pb-6 pt-3">
        {error ? (
          <ProductText role="caption" tone="danger" accessibilityRole="alert">
            {error}
          </ProductText>
        ) : null}
        <ProductText role="caption" tone="muted" className="text-center">
          {t("import.privacyHint")}
        </ProductText>
        <PrimaryButton
          label={isBusy ? busyLabel : t("import.selectFile")}
          icon="upload"
          busy={isBusy}
          disabled={isBusy}
          onPress={() => void chooseFile()}
        />
      </View>
    </ProductPage>
  );
}
