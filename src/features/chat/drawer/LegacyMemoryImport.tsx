import { useState } from "react";
import { Pressable } from "react-native";
import { create } from "zustand";
import { showFeedback } from "@/core/feedback/feedback";
import { tellFailure } from "@/core/feedback/tellFailure";
import { useTranslation } from "@/core/i18n";
import { LONG_PATIENCE_MS } from "@/core/shared/deadline";
import type { BeingIdentity } from "@/data/projections/chats";
import { askServer } from "@/session/server/askServer";
import { session } from "@/session/state";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { ConfirmDialog } from "@/ui/sheets";

/** The open question, with the being it is about, since the user may switch to another being before the answer. */
type Question = { being: BeingIdentity } & (
  | { kind: "import"; count: number | "loading" | "unknown" }
  /** The being already has all of these memories. */
  | { kind: "importAgain" }
);

/**
 * The user whose memories are being imported. Kept outside the component, because the import continues when the drawer
 * is gone. Starting a second one would offer to import the same memories twice.
 */
const useImport = create<{ userId: string | null }>()(() => ({ userId: null }));

/** Brings the memories of the earlier website account to the current being. */
export function LegacyMemoryImport({ being }: { being: BeingIdentity }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const [question, setQuestion] = useState<Question | null>(null);
  const userId = useAppStore((state) => state.userId);
  const importing = useImport((running) => running.userId !== null && running.userId === userId);
  const text = (key: string, values?: object) => t(`chat.legacyMemoryImport.${key}`, { ...values });

  const legacyAccessToken = () => session().legacyAccessToken?.trim() ?? "";

  const ask = async () => {
    const asked: Question = { kind: "import", being, count: "loading" };
    setQuestion(asked);
    const request = { legacyAccessToken: legacyAccessToken() };
    const answer = await askServer((client) => client.previewLegacyMemories(request), LONG_PATIENCE_MS);
    const count = answer.kind === "answered" ? Number(answer.data.memoryCount) : "unknown";
    setQuestion((current) => (current === asked ? { ...asked, count } : current));
  };

  const importMemories = async (asked: Question) => {
    if (importing) return;
    useImport.setState({ userId });
    const request = {
      beingId: asked.being.beingId,
      legacyAccessToken: legacyAccessToken(),
      appendDuplicates: asked.kind === "importAgain",
    };
    const answer = await askServer((client) => client.importLegacyMemories(request), LONG_PATIENCE_MS);
    if (useImport.getState().userId === userId) useImport.setState({ userId: null });
    if (answer.kind === "ended") return;
    if (answer.kind === "failed") {
      setQuestion(null);
      return void tellFailure(answer.failure, "errors.local.legacyMemoryImportFailed");
    }
    const count = Number(answer.data.importedCount);
    const hadSome = asked.kind === "import" && asked.count !== 0;
    setQuestion(count === 0 && hadSome ? { kind: "importAgain", being: asked.being } : null);
    if (count > 0) showFeedback({ kind: "success", text: text("imported", { count }) });
    else if (!hadSome) showFeedback({ kind: "info", text: text("nothingToImport") });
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
