import { useRouter } from "expo-router";
import { useState } from "react";
import { ActivityIndicator } from "react-native";
import { useTranslation } from "@/core/i18n";
import { chosenImage } from "@/session/account/imageEdits";
import { useAppStore } from "@/session/store";
import { useTheme } from "@/slots/theme";
import { BeingAvatarEditor } from "@/ui/crop/BeingAvatarEditor";
import { ProductPage } from "@/ui/kit";
import { TimeZoneSheet } from "@/ui/pickers/timeZones/TimeZoneSheet";
import { LegacyBeingStep } from "./LegacyBeingStep";
import type { LegacyStep } from "./legacyDraft";
import { LegacyImportStep } from "./LegacyImportStep";
import { LegacyPreferenceStep } from "./LegacyPreferenceStep";
import { LegacyProfileStep } from "./LegacyProfileStep";
import { LegacyWelcomeLetter } from "./LegacyWelcomeLetter";
import { useLegacyDraft } from "./useLegacyDraft";
import { useWebsiteChats } from "./useWebsiteChats";

const timeZones = [
  "Asia/Shanghai",
  "Asia/Tokyo",
  "Asia/Singapore",
  "Europe/London",
  "Europe/Berlin",
  "America/New_York",
  "America/Los_Angeles",
];

/** Takes users of the earlier website into the app, with as much of their history as they choose. */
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
  // The website gives access to its chats only with this token. Without the token only the account is migrated.
  const hasWebsite = useAppStore((state) => Boolean(state.legacyAccessToken));
  const importHistory = draft.importHistory && hasWebsite;
  const goTo = (next: LegacyStep) => () => change({ step: next });
  const chats = useWebsiteChats({
    isWanted: isReady && step === "being" && importHistory,
    chosenIds: draft.selectedChatIds,
    onChoose: (selectedChatIds) => change({ selectedChatIds }),
  });

  async function complete(): Promise<void> {
    const { name, description, instruction: customInstruction, avatar, chatBackground } = being;
    const target = await useAppStore.getState().completeLegacyOnboarding({
      preferredName,
      timeZone,
      preferenceText,
      userAvatar,
      being: { name, description, customInstruction, avatar, chatBackground },
      importHistory: importHistory && chats.conversations.length > 0,
      chatIds: chats.chatIds,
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
        <LegacyBeingStep
          draft={being}
          onChange={(part) => change({ being: { ...being, ...part } })}
          recovery={{
            initialEditor: editor === "user_avatar" ? undefined : editor,
            beforeChoose: async (open) => void (await beforeChoose(open)),
            settled,
          }}
          chats={importHistory ? chats : undefined}
          isSaving={isSaving}
          onBack={goTo(hasWebsite ? "import" : "preference")}
          onSubmit={() => void complete()}
        />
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
