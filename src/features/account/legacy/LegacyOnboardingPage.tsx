import { useRouter } from "expo-router";
import { useState } from "react";
import { ActivityIndicator } from "react-native";
import { BeingCreationForm } from "@/beings/form/BeingCreationForm";
import { ChatImportSelection } from "@/beings/import/ChatImportSelection";
import { useWebsiteChatImport } from "@/beings/import/useWebsiteChatImport";
import { useTranslation } from "@/core/i18n";
import { chosenImage } from "@/session/imageEdits";
import { useAppStore } from "@/session/store";
import { useTheme } from "@/slots/theme";
import { BeingAvatarEditor } from "@/ui/crop/BeingAvatarEditor";
import { LoadFailure, Loading, ProductPage, ProductText } from "@/ui/kit";
import { TimeZoneSheet } from "../firstRun/TimeZoneSheet";
import type { LegacyStep } from "./legacyDraft";
import { LegacyImportStep } from "./LegacyImportStep";
import { LegacyPreferenceStep } from "./LegacyPreferenceStep";
import { LegacyProfileStep } from "./LegacyProfileStep";
import { LegacyWelcomeLetter } from "./LegacyWelcomeLetter";
import { useLegacyDraft } from "./useLegacyDraft";

const timeZones = [
  "Asia/Shanghai",
  "Asia/Tokyo",
  "Asia/Singapore",
  "Europe/London",
  "Europe/Berlin",
  "America/New_York",
  "America/Los_Angeles",
];

/** Leads people from the earlier website into the app, with as much of their history as they like. */
export function LegacyOnboardingPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const userId = useAppStore((state) => state.userId);
  const avatarRef = useAppStore((state) => state.me?.avatarRef);
  const isSaving = useAppStore((state) => state.onboardingSubmitting);
  const { draft, isReady, change, editor, openEditor, beforeChoose, settled, finish } = useLegacyDraft(userId);
  const [isChoosingZone, setChoosingZone] = useState(false);
  const { step, preferredName, timeZone, preferenceText, userAvatar, being } = draft;
  // The website lets nobody else at its chats: without its word the move brings the account alone.
  const hasWebsite = useAppStore((state) => Boolean(state.legacyAccessToken));
  const importHistory = draft.importHistory && hasWebsite;
  const goTo = (next: LegacyStep) => () => change({ step: next });
  const website = useWebsiteChatImport(isReady && step === "being" && importHistory);
  const conversations = website.preview?.conversations ?? [];
  // Everything comes along unless the user says otherwise.
  const chosenIds = draft.selectedChatIds ?? conversations.map(({ legacyChatId }) => legacyChatId);
  const chosen = conversations.filter(({ legacyChatId }) => chosenIds.includes(legacyChatId));

  async function complete(): Promise<void> {
    const { name, description, instruction: customInstruction, avatar, chatBackground } = being;
    const target = await useAppStore.getState().completeLegacyOnboarding({
      preferredName,
      timeZone,
      preferenceText,
      userAvatar,
      being: { name, description, customInstruction, avatar, chatBackground },
      importHistory: importHistory && conversations.length > 0,
      chatIds: chosen.map(({ legacyChatId }) => legacyChatId),
    });
    if (!target) return;
    await finish();
    router.replace(target.kind === "private" ? "/chat/private" : "/chat");
  }

  if (!isReady) {
    return (
      <ProductPage>
        <ActivityIndicator color={colors.accent} style={{ flex: 1 }} />
      </ProductPage>
    );
  }
  return (
    <>
      {step === "letter" && <LegacyWelcomeLetter preferredName={preferredName} onContinue={goTo("profile")} />}
      {step === "profile" && (
        <LegacyProfileStep
          preferredName={preferredName}
          timeZone={timeZone}
          onPreferredNameChange={(name) => change({ preferredName: name })}
          onOpenTimeZone={() => setChoosingZone(true)}
          onContinue={goTo("preference")}
        />
      )}
      {step === "preference" && (
        <LegacyPreferenceStep
          userAvatar={userAvatar}
          preferredName={preferredName}
          preferenceText={preferenceText}
          onPreferenceTextChange={(text) => change({ preferenceText: text })}
          onOpenUserAvatar={() => openEditor("user_avatar")}
          continueLabel={t(hasWebsite ? "onboarding.legacy.continueToImport" : "common.continue")}
          onContinue={goTo(hasWebsite ? "import" : "being")}
        />
      )}
      {step === "import" && (
        <LegacyImportStep
          importHistory={importHistory}
          onImportHistoryChange={(wanted) => change({ importHistory: wanted })}
          onBack={goTo("preference")}
          onContinue={goTo("being")}
          loading={isSaving}
        />
      )}
      {step === "being" && (
        <ProductPage>
          <BeingCreationForm
            draft={being}
            onChange={(part) => change({ being: { ...being, ...part } })}
            recovery={{
              initialEditor: editor === "user_avatar" ? undefined : editor,
              beforeChoose: async (open) => void (await beforeChoose(open)),
              settled,
            }}
            showProactiveFrequency={false}
            submitting={isSaving}
            submitLabel={t("being.start.detail.start")}
            canSubmit={
              !importHistory || (website.preview !== undefined && (!conversations.length || chosen.length > 0))
            }
            onBack={goTo(hasWebsite ? "import" : "preference")}
            onSubmit={() => void complete()}
            renderPage={
              importHistory
                ? (identity) => (
                    <ChatImportSelection
                      header={
                        <>
                          {identity}
                          {website.error ? (
                            <LoadFailure inline text={website.error} onRetry={website.retry} />
                          ) : !website.preview ? (
                            <Loading text={t("common.loading")} />
                          ) : conversations.length === 0 ? (
                            <ProductText tone="secondary">{t("import.websiteEmpty")}</ProductText>
                          ) : null}
                        </>
                      }
                      conversations={conversations}
                      selected={new Set(chosen.map(({ index }) => index))}
                      disabled={isSaving}
                      onChange={(update) => {
                        const before = new Set(chosen.map(({ index }) => index));
                        const selected = typeof update === "function" ? update(before) : update;
                        const kept = conversations.filter(({ index }) => selected.has(index));
                        change({ selectedChatIds: kept.map(({ legacyChatId }) => legacyChatId) });
                      }}
                    />
                  )
                : undefined
            }
          />
        </ProductPage>
      )}
      <TimeZoneSheet
        visible={isChoosingZone}
        selected={timeZone}
        options={[...new Set([...timeZones, timeZone])]}
        onSelect={(zone) => change({ timeZone: zone })}
        onClose={() => setChoosingZone(false)}
      />
      <BeingAvatarEditor
        target="user"
        visible={editor === "user_avatar"}
        initialImage={chosenImage(userAvatar)}
        initialAvatarRef={userAvatar ? "" : avatarRef}
        onConfirm={(edit) => change({ userAvatar: edit })}
        onBeforeChoose={() => beforeChoose("user_avatar")}
        onPickerSettled={() => undefined}
        onClose={settled}
      />
    </>
  );
}
