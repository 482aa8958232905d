import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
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
import { UnsavedDialog, useForm } from "@/ui/page";
import { useOffersPrompts } from "./terminal";

const TEMPLATES = ["codex", "mcp"] as const;
type Template = (typeof TEMPLATES)[number];
type Prompts = Record<Template, string>;

const TITLES: Prompts = { codex: "phone.bridge.promptCodex", mcp: "phone.bridge.promptMcp" };

/** Edits the templates for prompts that are relayed between beings and terminals. */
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
  const [edited, setEdited] = useState<Template>();
  const { codex = "", mcp = "" } = stored ?? {};
  const form = useForm<Prompts>({ about: ["terminal prompts"], stored: { codex, mcp }, goBack });
  const { draft, isSaving } = form;
  const publish = () =>
    void form.save(async (client) => {
      await client.setOstrelBridgePrompts(draft);
      return {};
    }, "phone.bridge.promptsSaveFailed");
  return (
    <ProductPage scroll>
      <ProductHeader
        title={t("phone.bridge.settingsTitle")}
        onBack={goBack}
        right={isAvailable && <SaveButton isDirty={form.isChanged} isSaving={isSaving} onPress={publish} />}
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
                    description={draft[name] || t("phone.bridge.defaultPrompt")}
                    descriptionLines={2}
                    label={`${t(TITLES[name])}: ${draft[name] || t("phone.bridge.defaultPrompt")}`}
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
          value={draft[edited]}
          title={t(TITLES[edited])}
          contentLabel={t(TITLES[edited])}
          confirmLabel={t("common.done")}
          allowEmpty
          disabled={isSaving}
          onConfirm={(text) => {
            form.change({ [edited]: text });
            setEdited(undefined);
          }}
          onClose={() => setEdited(undefined)}
        />
      )}
      <UnsavedDialog {...form.question} onSave={publish} />
    </ProductPage>
  );
}
