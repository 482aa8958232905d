import { useState } from "react";
import { Pressable } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { tellFailure } from "@/core/feedback/tellFailure";
import { useTranslation } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { currentSession } from "@/core/sessionGuard";
import type { BeingIdentity } from "@/data/projections/chats";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { ConfirmDialog } from "@/ui/sheets";

/** What the user is being asked, and about whom: the current being may change meanwhile. */
type Question = { being: BeingIdentity } & (
  | { kind: "import"; count: number | "loading" | "unknown" }
  /** All of them are with the being already. */
  | { kind: "importAgain" }
);

/** Brings the memories of the earlier website account to the current being. */
export function LegacyMemoryImport({ being }: { being: BeingIdentity }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const [question, setQuestion] = useState<Question | null>(null);
  const [importing, setImporting] = useState(false);
  const text = (key: string, values?: object) => t(`chat.legacyMemoryImport.${key}`, { ...values });

  const ask = async () => {
    const { accessToken, legacyAccessToken } = useAppStore.getState();
    if (!accessToken) return showFeedback({ kind: "error", text: t("errors.local.serverUnavailable") });
    const asked: Question = { kind: "import", being, count: "loading" };
    setQuestion(asked);
    const count = await getCompanionClient({ accessToken })
      .previewLegacyMemories({ legacyAccessToken: legacyAccessToken?.trim() ?? "" })
      .then(({ memoryCount }) => Number(memoryCount))
      .catch(() => "unknown" as const);
    setQuestion((current) => (current === asked ? { ...asked, count } : current));
  };

  const importMemories = async (asked: Question) => {
    const { accessToken, legacyAccessToken } = useAppStore.getState();
    if (!accessToken || importing) return;
    const guard = currentSession();
    const appendDuplicates = asked.kind === "importAgain";
    setImporting(true);
    try {
      const answer = await getCompanionClient({ accessToken }).importLegacyMemories({
        beingId: asked.being.beingId,
        legacyAccessToken: legacyAccessToken?.trim() ?? "",
        appendDuplicates,
      });
      if (!guard.holds()) return;
      const count = Number(answer.importedCount);
      const hadSome = asked.kind === "import" && asked.count !== 0;
      setQuestion(count === 0 && hadSome ? { kind: "importAgain", being: asked.being } : null);
      if (count > 0) showFeedback({ kind: "success", text: text("imported", { count }) });
      else if (!hadSome) showFeedback({ kind: "info", text: text("nothingToImport") });
    } catch (failure) {
      if (!guard.holds()) return;
      setQuestion(null);
      tellFailure(failure, "errors.local.legacyMemoryImportFailed");
    } finally {
      setImporting(false);
    }
  };

  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={text(importing ? "importing" : "button")}
        disabled={importing}
        onPress={() => void ask()}
        className="min-h-11 flex-row items-center gap-3 rounded-xl px-3 py-1.5 active:bg-ostrel-hover"
      >
        <PresentationIcon name="heart" size={19} color={colors.secondary} />
        <Text className="flex-1 font-geist-medium text-[13px]/[19px] text-ostrel-ink">
          {text(importing ? "importing" : "button")}
        </Text>
      </Pressable>
      <ConfirmDialog
        visible={question !== null}
        title={question?.kind === "importAgain" ? text("duplicatesTitle") : text("button")}
        message={question ? explanation(question) : ""}
        confirmLabel={text(importing ? "importing" : question?.kind === "importAgain" ? "importAgain" : "import")}
        confirmDisabled={importing}
        onCancel={() => setQuestion(null)}
        onConfirm={() => question && void importMemories(question)}
      />
    </>
  );

  function explanation(asked: Question): string {
    if (asked.kind === "importAgain") return text("duplicatesMessage");
    if (asked.count === "loading") return text("counting");
    const name = beingNameOf(asked.being);
    return asked.count === "unknown"
      ? text("confirmUncounted", { name })
      : text("confirmCount", { name, count: asked.count });
  }
}
