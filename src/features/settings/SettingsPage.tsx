/*
 * Connects the settings view to the app: it reads the account, the language and the stored
 * switches, and hands them down as plain values and callbacks. A tapped row comes back as a
 * target, which either leads to a page or opens a sheet held in local state. Switches save their
 * change directly, except that allowing edits of old messages first goes through a dialog.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { usePhoneMessageTime, useRecallDisplay } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { useLanguageSetting } from "@/core/i18n/LanguageProvider";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";
import { useGoBack, UserAccountOverview } from "@/ui/kit";
import type { StoredSwitch } from "@/ui/kit/storedSwitch";
import { ConfirmDialog } from "@/ui/sheets";
import { AboutInformationModal } from "./AboutInformation";
import { LanguagePicker, languageNames } from "./LanguagePicker";
import { SettingsView, type SettingsTarget } from "./SettingsView";

/**
 * Targets with a page of their own. The type is partial, so the compiler does not report a target
 * that is left out. Such a target ends up in `openSheet`.
 */
const pages: Partial<Record<SettingsTarget, string>> = {
  "account-security": "/settings/account-security",
  "minor-mode": "/settings/minor-mode",
  privacy: "/settings/privacy-statement",
  feedback: "/inbox/compose",
};

/**
 * Turns a stored switch into the shape that the view takes. It is locked until its value is ready
 * and again during a save.
 */
const bindingOf = ({ enabled, ready, saving, setEnabled }: StoredSwitch) => ({
  value: enabled,
  disabled: !ready || saving,
  onValueChange: (next: boolean) => void setEnabled(next),
});

export function SettingsPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/chat");
  const { logout } = useAppNavigation();
  const language = useLanguageSetting();
  const recall = useRecallDisplay();
  const phoneTime = usePhoneMessageTime();
  const me = useAppStore((state) => state.me);
  const proactiveSaving = useAppStore((state) => state.proactiveMessagesSaving);
  const editingSaving = useAppStore((state) => state.historicalMessageEditingSaving);
  // Read without a subscription, because these are only called. The values that must redraw the
  // page are selected above.
  const { updateProactiveMessages, updateHistoricalMessageEditing } = useAppStore.getState();
  // One value for both sheets, so the language and the about sheet cannot be open together.
  const [openSheet, setOpenSheet] = useState<SettingsTarget>();
  const [confirmingEditing, setConfirmingEditing] = useState(false);
  const inMinorMode = me?.minorModeEnabled ?? false;
  const openPage = (address: string) => router.navigate(address);
  const closeSheet = () => setOpenSheet(undefined);

  return (
    <>
      <SettingsView
        account={
          <UserAccountOverview
            description={inMinorMode ? undefined : t("settings.editProfileDescription")}
            onPress={inMinorMode ? undefined : () => openPage("/settings/personalization")}
          />
        }
        minorModeEnabled={inMinorMode}
        languageLabel={t(languageNames[language.mode])}
        proactive={{
          control: {
            value: !me?.proactiveMessagesDisabled,
            disabled: !me || proactiveSaving,
            // The account stores the opposite, `proactiveMessagesDisabled`, so the value above is
            // negated, while this passes on the switch's own state. Without an account the switch
            // shows on, but is locked.
            onValueChange: (next) => void updateProactiveMessages(next),
          },
          description: t("settings.proactiveMessagesDescription"),
        }}
        recall={bindingOf(recall)}
        phoneTime={bindingOf(phoneTime)}
        history={{
          control: {
            value: me?.allowHistoricalMessageEditing ?? false,
            disabled: editingSaving,
            // Turning it on saves nothing yet and only opens the dialog. The switch stays off
            // meanwhile, as its value comes from the account. Turning it off is saved at once.
            onValueChange: (next) => (next ? setConfirmingEditing(true) : void updateHistoricalMessageEditing(false)),
          },
        }}
        onOpen={(target) => {
          // For example, "feedback" finds "/inbox/compose" and navigates, while "about" finds
          // nothing and becomes the open sheet.
          const page = pages[target];
          if (page) openPage(page);
          else setOpenSheet(target);
        }}
        onBack={goBack}
        onLogout={() => void logout()}
      />
      <LanguagePicker visible={openSheet === "language"} onClose={closeSheet} />
      <AboutInformationModal visible={openSheet === "about"} onClose={closeSheet} />
      <ConfirmDialog
        visible={confirmingEditing}
        title={t("settings.historicalMessageEditingConfirmTitle")}
        message={t("settings.historicalMessageEditingConfirmDescription")}
        confirmLabel={t("settings.historicalMessageEditingConfirm")}
        confirmDisabled={editingSaving}
        onCancel={() => setConfirmingEditing(false)}
        onConfirm={async () => {
          // Closes the dialog only if the update reports success. Otherwise it stays open, so that
          // the user can confirm again or cancel.
          if (await updateHistoricalMessageEditing(true)) setConfirmingEditing(false);
        }}
      />
    </>
  );
}
