import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { useAppStore } from "@/session/store";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { AppFeedback } from "@/ui/feedback";
import { PrimaryButton, ProductText, ProductTextField, useGoBack } from "@/ui/kit";
import { ConfirmDialog } from "@/ui/sheets";
import { SettingsFrame } from "./SettingsFrame";

const notices = [
  { key: "data", icon: "database" },
  { key: "assets", icon: "gift" },
  { key: "registration", icon: "user-plus" },
];

/** The last page of an account: what goes with it, and the password that proves whose it is. */
export function AccountDeletionPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const goBack = useGoBack("/settings/account-security");
  const deleting = useAppStore((state) => state.deletingAccount);
  const [password, setPassword] = useState("");
  const [confirming, setConfirming] = useState(false);
  const [message, setMessage] = useState("");

  async function deleteAccount() {
    try {
      // After the deletion the user is signed out, and the shell opens the sign-in page.
      await useAppStore.getState().deleteAccount(password);
    } catch (failure) {
      setConfirming(false);
      setMessage(companionRPCErrorMessage(failure, "accountDeletion.failed"));
    }
  }

  return (
    <>
      <SettingsFrame title={t("accountDeletion.title")} onBack={deleting ? undefined : goBack}>
        <ProductText role="heading" accessibilityRole="header" style={{ fontSize: 22, lineHeight: 30 }}>
          {t("accountDeletion.heading")}
        </ProductText>
        <View className="gap-4">
          {notices.map(({ key, icon }) => (
            <View key={key} className="flex-row gap-3">
              <View className="size-9 items-center justify-center rounded-xl bg-ostrel-danger-soft">
                <PresentationIcon name={icon} size={17} color={colors.danger} />
              </View>
              <ProductText tone="secondary" className="flex-1">
                {t(`accountDeletion.${key}`)}
              </ProductText>
            </View>
          ))}
        </View>
        <ProductTextField
          label={t("accountDeletion.password")}
          placeholder={t("accountDeletion.passwordPlaceholder")}
          value={password}
          onChangeText={setPassword}
          editable={!deleting}
          secureTextEntry
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="current-password"
          textContentType="password"
        />
        <PrimaryButton
          label={t("accountDeletion.continue")}
          disabled={deleting || password.trim() === ""}
          onPress={() => {
            setMessage("");
            setConfirming(true);
          }}
        />
      </SettingsFrame>
      <ConfirmDialog
        visible={confirming}
        variant="destructive"
        title={t("accountDeletion.confirmTitle")}
        message={t("accountDeletion.confirmMessage")}
        confirmLabel={t(deleting ? "accountDeletion.deleting" : "accountDeletion.confirm")}
        confirmDisabled={deleting}
        cancelDisabled={deleting}
        onCancel={() => setConfirming(false)}
        onConfirm={() => void deleteAccount()}
      />
      <AppFeedback message={message} onDismiss={() => setMessage("")} />
    </>
  );
}
