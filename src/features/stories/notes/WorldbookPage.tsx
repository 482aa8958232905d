import { View } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import type { RoleplayWorldbookSettings } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useSettingsArrival } from "@/core/settings/useSettingsArrival";
import {
  LoadFailure,
  ProductHeader,
  ProductPage,
  ProductSurface,
  ProductText,
  SaveButton,
  useGoBack,
  SwitchRow,
} from "@/ui/kit";
import { UnsavedDialog, useForm } from "@/ui/page";
import { storyPage } from "../storyPage";
import { isWholeNumber, NumberField } from "./NumberField";

export const WorldbookSettingsPage = storyPage([], WorldbookEditor, { opensEarly: true });

const fieldsOf = (settings: RoleplayWorldbookSettings) => ({
  scanDepth: String(settings.scanDepth),
  budgetPercent: String(settings.budgetPercent),
  budgetCap: String(settings.budgetCap),
  recursive: settings.recursive,
  caseSensitive: settings.caseSensitive,
  matchWholeWords: settings.matchWholeWords,
});
type WorldbookForm = ReturnType<typeof fieldsOf>;

const isValid = ({ scanDepth, budgetPercent, budgetCap }: WorldbookForm) =>
  isWholeNumber(scanDepth, 0, 1000) && isWholeNumber(budgetPercent, 1, 100) && isWholeNumber(budgetCap, 0, 2_000_000);

/** How the world books of all cards are searched for what a story needs. */
function WorldbookEditor() {
  const { t } = useTranslation();
  const goBack = useGoBack("/theater");
  const arrival = useSettingsArrival();
  const settings = useClientSettings(({ values }) => values.roleplayWorldbook);
  const isAvailable = arrival.isReady && settings.budgetPercent > 0;
  const form = useForm({ about: ["worldbook"], stored: fieldsOf(settings), goBack });
  const { draft, isChanged, isSaving, change } = form;

  async function submit(): Promise<void> {
    if (!isAvailable || !isChanged || isSaving) return;
    if (!isValid(draft)) return void showFeedback({ kind: "error", text: t("roleplay.invalidWorldbookSettings") });
    const numbers = {
      scanDepth: Number(draft.scanDepth),
      budgetPercent: Number(draft.budgetPercent),
      budgetCap: Number(draft.budgetCap),
    };
    const isSaved = await form.save(async (client) => {
      await client.setRoleplayWorldbookSettings({ ...draft, ...numbers });
      return {};
    }, "roleplay.saveFailed");
    if (isSaved) showFeedback({ kind: "success", text: t("roleplay.worldbookSaved") });
  }

  const numberField = (name: "scanDepth" | "budgetPercent" | "budgetCap", hint?: string) => (
    <NumberField
      label={t(`roleplay.${name}`)}
      hint={hint}
      value={draft[name]}
      disabled={isSaving}
      onChange={(value) => change({ [name]: value })}
    />
  );
  const switchRow = (name: "recursive" | "caseSensitive" | "matchWholeWords", hint?: string) => (
    <SwitchRow
      label={t(`roleplay.${name}`)}
      hint={hint}
      value={draft[name]}
      disabled={isSaving}
      onValueChange={(value) => change({ [name]: value })}
    />
  );
  return (
    <>
      <ProductPage scroll contentClassName="pb-10">
        <ProductHeader
          title={t("roleplay.worldbookTitle")}
          onBack={goBack}
          right={<SaveButton isDirty={isAvailable && isChanged} isSaving={isSaving} onPress={() => void submit()} />}
        />
        <View className="w-full max-w-[560px] gap-3 self-center px-5">
          {arrival.hasFailed && <LoadFailure inline text={t("roleplay.loadFailed")} onRetry={arrival.retry} />}
          {!arrival.isReady && !arrival.hasFailed && <Note text={t("common.loading")} />}
          {arrival.isReady && !isAvailable && <Note text={t("roleplay.unavailable")} />}
          {isAvailable && (
            <>
              <ProductText role="caption" tone="secondary">
                {t("roleplay.worldbookHint")}
              </ProductText>
              <GroupTitle text={t("roleplay.scanGroup")} />
              <ProductSurface variant="group" className="gap-4 p-4">
                {numberField("scanDepth")}
                {switchRow("recursive", t("roleplay.recursiveHint"))}
                {switchRow("caseSensitive")}
                {switchRow("matchWholeWords")}
              </ProductSurface>
              <GroupTitle text={t("roleplay.budgetGroup")} />
              <ProductSurface variant="group" className="gap-4 p-4">
                {numberField("budgetPercent")}
                {numberField("budgetCap", t("roleplay.budgetCapHint"))}
              </ProductSurface>
            </>
          )}
        </View>
      </ProductPage>
      <UnsavedDialog {...form.question} canSave={isValid(draft)} onSave={() => void submit()} />
    </>
  );
}

const Note = ({ text }: { text: string }) => (
  <ProductText tone="secondary" className="py-10 text-center">
    {text}
  </ProductText>
);

const GroupTitle = ({ text }: { text: string }) => (
  <ProductText role="label" tone="secondary" accessibilityRole="header" className="mt-2">
    {text}
  </ProductText>
);
