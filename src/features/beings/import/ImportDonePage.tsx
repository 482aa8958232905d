import { useNavigation } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { resetShellStack, type RootNavigation } from "@/core/navigation/shellStack";
import { useAppStore } from "@/session/store";
import { IconBadge, PrimaryButton, ProductHeader, ProductPage, ProductSurface, ProductText } from "@/ui/kit";
import { useChatImportStore } from "./importStores";

export function ImportDonePage() {
  const { t } = useTranslation();
  const root = useNavigation<RootNavigation>("/");
  const result = useChatImportStore((state) => state.result);

  function finish(): void {
    const { beingId, firstChatId } = result ?? {};
    const hasChat = beingId && firstChatId;
    if (hasChat) useAppStore.getState().selectChat(firstChatId, beingId);
    // Leaves the page before the store is reset. Otherwise the page would be empty for a moment.
    resetShellStack(root, hasChat ? "chat/private" : "beings/index");
    useChatImportStore.getState().reset();
  }

  return (
    <ProductPage>
      <ProductHeader title={t("import.doneTitle")} backIcon="x" onBack={finish} />
      <View className="w-full max-w-[420px] flex-1 items-center justify-center gap-4 self-center px-8">
        <IconBadge name={result ? "check" : "alert-circle"} size={72} />
        <ProductText role="heading" accessibilityRole="header" className="text-center">
          {result ? t("import.created", { name: result.beingName }) : t("import.noResult")}
        </ProductText>
        <ProductText tone="secondary" className="text-center">
          {t(result ? "import.doneDescription" : "import.noResultDescription")}
        </ProductText>
        {result && (
          <ProductSurface className="mt-3 w-full flex-row items-center rounded-2xl py-5">
            <Count value={result.chatCount} label={t("import.conversationCount")} />
            {!result.website && (
              <>
                <View className="h-10 w-px bg-ostrel-border" />
                <Count value={result.messageCount} label={t("import.messageTotal")} accent />
              </>
            )}
          </ProductSurface>
        )}
      </View>
      <View className="w-full max-w-[520px] self-center px-5 pb-6 pt-3">
        <PrimaryButton label={t("common.done")} onPress={finish} />
      </View>
    </ProductPage>
  );
}

function Count({ value, label, accent }: { value: number; label: string; accent?: boolean }) {
  return (
    <View className="flex-1 items-center">
      <ProductText role="heading" tone={accent ? "accent" : "ink"}>
        {String(value)}
      </ProductText>
      <ProductText role="caption" tone="secondary">
        {label}
      </ProductText>
    </View>
  );
}
