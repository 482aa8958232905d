/*
 * Lets a user set a new password with a code sent to an e-mail address or phone number. The typed
 * account is parsed by `accountOf` each time it is needed, for the countdown, for sending the code
 * and for the reset. Both handlers check the input first and show a problem without calling the
 * store. A successful reset locks the form, shows a message and then returns to the sign-in page.
 */
import { useRouter } from "expo-router";
import { useEffect, useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useMarkStartupReady } from "@/core/startupReady";
import { systemClock } from "@/platform/clock";
import { useAppStore } from "@/session/store";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BrandTitle } from "@/ui/brand/BrandTitle";
import { AppFeedback } from "@/ui/feedback";
import { ProductButton, ProductText, ProductTextField, ScrollArea, useGoBack } from "@/ui/kit";
import { KeyboardSafeAreaView } from "@/ui/surface";
import { noteNextCode, useNextCode } from "./codeTimes";
import { accountProblem, emailAddress, registrationValidationError, type Account } from "./signIn/accountRules";
import { FieldAction } from "./signIn/FieldAction";
import { PasswordField } from "./signIn/PasswordField";

/**
 * How long the success message stays before the page leaves for sign-in.
 */
const SIGN_IN_DELAY_MS = 1000;

/**
 * Marks start-up as ready at once, since this page, unlike the sign-in route, waits for no session
 * check.
 */
export function ForgotPasswordRoute() {
  useMarkStartupReady(true);
  return <ForgotPasswordPage />;
}

export function ForgotPasswordPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const goBack = useGoBack("/auth");
  const sending = useAppStore((state) => state.sendingPasswordResetCode);
  const resetting = useAppStore((state) => state.resettingPassword);
  // The actions are taken without a subscription; only the two flags above need to render the page
  // again.
  const { sendPasswordResetCode, resetPasswordWithCode } = useAppStore.getState();
  const [typedAccount, setTypedAccount] = useState("");
  const [verificationCode, setVerificationCode] = useState("");
  const [password, setPassword] = useState("");
  const [confirmPassword, setConfirmPassword] = useState("");
  const [localError, setLocalError] = useState("");
  const [succeeded, setSucceeded] = useState(false);
  // `kind` is also the name of the filled field, so `addresses[kind]` is the address whichever
  // sort was typed.
  const { kind, ...addresses } = accountOf(typedAccount);
  // The countdown belongs to the address, not to the page: typing another account looks up another
  // key. `handleSendCode` has to note its time under exactly the same key, or the button would not
  // count down.
  const secondsLeft = useNextCode(`reset ${addresses[kind]}`);
  // Includes `succeeded`, so that nothing can be edited or sent again in the second before the
  // page leaves.
  const busy = sending || resetting || succeeded;

  // The cleanup stops the timer when the page goes away earlier, so that it can't navigate from a
  // page the user has already left.
  useEffect(() => {
    if (!succeeded) return;
    const timer = systemClock.setTimeout(() => router.dismissTo("/auth"), SIGN_IN_DELAY_MS);
    return () => systemClock.clearTimeout(timer);
  }, [router, succeeded]);

  async function handleSendCode() {
    const account = accountOf(typedAccount);
    const problem = accountProblem(account, t);
    // Set even when there is no problem: the empty text removes the message of an earlier try.
    setLocalError(problem);
    if (problem) return;
    const address = account[account.kind];
    // The address is fixed before the wait, so the time is noted for the account that the code was
    // requested for.
    noteNextCode(`reset ${address}`, await sendPasswordResetCode(address));
  }

  // Checks everything at once, including that a code is given in the form the rules want and how
  // the two passwords compare. The repeated password is used only for this check and isn't sent.
  async function handleReset() {
    const account = accountOf(typedAccount);
    const problem = registrationValidationError({ ...account, password, confirmPassword, verificationCode }, t);
    setLocalError(problem);
    if (problem) return;
    // The password is sent without spaces at its ends. If the call doesn't report success, the
    // form stays filled in and can be used again.
    if (await resetPasswordWithCode(account[account.kind], verificationCode, password.trim())) setSucceeded(true);
  }

  // Shared by both password fields, so they lock together and have the same labels. `as const`
  // keeps "new-password" a literal type instead of a plain string.
  const passwordField = {
    showLabel: t("auth.showNewPassword"),
    hideLabel: t("auth.hideNewPassword"),
    autoComplete: "new-password",
    editable: !busy,
  } as const;

  return (
    <KeyboardSafeAreaView style={{ flex: 1, backgroundColor: colors.surface }}>
      <Presentation
        name="NavigationBar"
        enabled={false}
        data={{
          title: t("auth.recoverPassword"),
          Icon: PresentationIcon,
          back: { label: t("auth.backToLogin"), disabled: busy, onPress: goBack },
          backIcon: "arrow-left",
        }}
      />
      <ScrollArea contentContainerClassName="items-center px-5 pb-8 pt-6">
        <View className="w-full max-w-[480px] gap-5">
          <View className="mb-1 gap-2">
            <BrandTitle>{t("auth.resetPassword")}</BrandTitle>
            <ProductText tone="secondary">{t("auth.resetPasswordIntro")}</ProductText>
          </View>
          <ProductTextField
            label={t("auth.account")}
            hint={t("auth.verificationDeliveryHint")}
            placeholder={t("auth.accountPlaceholder")}
            value={typedAccount}
            onChangeText={setTypedAccount}
            editable={!busy}
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="username"
            trailing={
              <FieldAction
                className="min-w-[88px]"
                label={
                  secondsLeft > 0 ? t("auth.resendCountdown", { seconds: secondsLeft }) : t("auth.sendVerificationCode")
                }
                busy={sending}
                disabled={busy || secondsLeft > 0}
                onPress={() => void handleSendCode()}
              />
            }
          />
          <ProductTextField
            label={t("auth.verificationCode")}
            placeholder={t("auth.verificationCodePlaceholder")}
            value={verificationCode}
            onChangeText={setVerificationCode}
            editable={!busy}
            keyboardType="number-pad"
            autoComplete="one-time-code"
            maxLength={6}
          />
          <PasswordField
            {...passwordField}
            label={t("auth.newPassword")}
            placeholder={t("auth.newPasswordPlaceholder")}
            value={password}
            onChangeText={setPassword}
          />
          <PasswordField
            {...passwordField}
            label={t("auth.confirmNewPassword")}
            placeholder={t("auth.confirmNewPasswordPlaceholder")}
            value={confirmPassword}
            onChangeText={setConfirmPassword}
          />
          {succeeded && (
            <ProductText aria-live="polite" tone="success" className="text-center">
              {t("auth.passwordResetSucceeded")}
            </ProductText>
          )}
          <View className="gap-1">
            <ProductButton
              icon="check"
              label={t(resetting ? "auth.processing" : "auth.confirmReset")}
              busy={resetting}
              action={{
                accessibilityLabel: t("auth.confirmReset"),
                disabled: busy,
                onPress: () => void handleReset(),
              }}
            />
            <Pressable
              accessibilityRole="link"
              disabled={busy}
              onPress={() => router.dismissTo("/auth")}
              className="min-h-11 flex-row items-center justify-center gap-1.5 self-center px-3 active:opacity-65"
            >
              <PresentationIcon name="arrow-left" size={16} color={colors.secondary} />
              <ProductText tone="secondary">{t("auth.backToLogin")}</ProductText>
            </Pressable>
          </View>
        </View>
      </ScrollArea>
      <AppFeedback message={localError} onDismiss={() => setLocalError("")} />
    </KeyboardSafeAreaView>
  );
}

/** One field takes both an e-mail address and a phone number: only an address contains an "@". */
function accountOf(typed: string): Account {
  // Outer spaces are dropped first, so " 12345 " gives the phone "12345". Empty input also counts
  // as a phone, with an empty address, and is left for the account rules to judge.
  const account = typed.trim();
  return account.includes("@")
    ? { kind: "email", email: emailAddress(account), phone: "" }
    : { kind: "phone", email: "", phone: account };
}
