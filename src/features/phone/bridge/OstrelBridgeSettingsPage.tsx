import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useSettingsArrival } from "@/core/settings/useSettingsArrival";
import { useAppStore } from "@/session/store";
import { TextEditBottomSheet } from "@/ui/input";
import {
  LoadFailure,
  ProductHeader,
  ProductListGroup,
  ProductPage,
  ProductText,
  SaveButton,
  SettingRow,
  useGoBack,
} from "@/ui/kit";
import { useSaveAndLeave } from "@/ui/page";
import { ConfirmDialog } from "@/ui/sheets";
import { useOffersPrompts } from "./terminal";

const TEMPLATES = ["codex", "mcp"] as const;
type Template = (typeof TEMPLATES)[number];
type Prompts = Record<Template, string>;

const TITLES: Prompts = { codex: "phone.bridge.promptCodex", mcp: "phone.bridge.promptMcp" };

/** The texts with which prompts are handed on between beings and terminals. */
export function OstrelBridgeSettingsPage() {
  const userId = useAppStore((state) => state.userId);
  return <BridgePromptEditor key={userId} />;
}

function BridgePromptEditor() {
  const { t } = useTranslation();
  const goBack = useGoBack("/phone");
  const arrival = useSettingsArrival();
  const stored = useClientSettings(({ values }) => values.ostrelBridgePrompts);
  const isAvailable = useOffersPrompts() && arrival.isReady;
  /** Only what the user has changed: whatever arrives meanwhile shows in the rest. */
  const [edits, setEdits] = useState<Partial<Prompts>>({});
  const [edited, setEdited] = useState<Template>();
  const draftOf = (name: Template) => edits[name] ?? stored?.[name] ?? "";
  const hasChanges = isAvailable && TEMPLATES.some((name) => draftOf(name) !== stored?.[name]);
  const { isSaving, save } = useSaveAndLeave(() => guard.leave(goBack));
  const guard = useLeaveGuard(hasChanges, isSaving);
  const prompts = { codex: draftOf("codex"), mcp: draftOf("mcp") };
  const publish = () =>
    void save(async (client) => {
      await client.setOstrelBridgePrompts(prompts);
      return {};
    }, "phone.bridge.promptsSaveFailed");
  return (
    <ProductPage scroll>
      <ProductHeader
        title={t("phone.bridge.settingsTitle")}
        onBack={goBack}
        right={isAvailable && <SaveButton isDirty={hasChanges} isSaving={isSaving} onPress={publish} />}
      />
      <View className="gap-4 px-5 pt-3">
        {arrival.hasFailed ? (
          <LoadFailure inline text={t("phone.bridge.settingsLoadFailed")} onRetry={arrival.retry} />
        ) : !arrival.isReady ? (
          <ProductText tone="secondary">{t("common.loading")}</ProductText>
        ) : !isAvailable ? (
          <ProductText tone="secondary">{t("phone.bridge.settingsUnavailable")}</ProductText>
        ) : (
          <>
            <ProductText tone="secondary">{t("phone.bridge.settingsHint")}</ProductText>
            <ProductListGroup
              className="px-4"
              items={TEMPLATES.map((name) => ({
                key: name,
                content: (
                  <SettingRow
                    title={t(TITLES[name])}
                    description={draftOf(name) || t("phone.bridge.defaultPrompt")}
                    descriptionLines={2}
                    label={`${t(TITLES[name])}: ${draftOf(name) || t("phone.bridge.defaultPrompt")}`}
                    disabled={isSaving}
                    onPress={() => setEdited(name)}
                  />
                ),
              }))}
            />
          </>
        )}
      </View>
      {edited && isAvailable && (
        <TextEditBottomSheet
          key={edited}
          visible
          value={draftOf(edited)}
          title={t(TITLES[edited])}
          contentLabel={t(TITLES[edited])}
          confirmLabel={t("common.done")}
          allowEmpty
          disabled={isSaving}
          onConfirm={(text) => {
            setEdits({ ...edits, [edited]: text });
            setEdited(undefined);
          }}
          onClose={() => setEdited(undefined)}
        />
      )}
      <ConfirmDialog
        visible={guard.isAsking}
        variant="destructive"
        title={t("beingSkills.discardTitle")}
        message={t("beingSkills.discardMessage")}
        confirmLabel={t("beingSkills.discard")}
        onCancel={guard.stay}
        onConfirm={() => guard.leave(goBack)}
      />
    </ProductPage>
  );
}
