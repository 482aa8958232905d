import { useRouter } from "expo-router";
import { useRef } from "react";
import { Pressable, StyleSheet, View, type ScrollViewInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import { Presentation } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductSurface, ProductText, ScrollArea } from "@/ui/kit";
import { useBackButton } from "@/ui/page/useBackButton";
import { KeyboardSafeAreaView } from "@/ui/surface";
import { AuthBrand } from "../AuthBrand";
import { LoginForm } from "./LoginForm";
import { RegistrationForm } from "./RegistrationForm";
import { useAuthPanelUX, type AuthMode } from "./useAuthPanelUX";
import { useLoginForm } from "./useLoginForm";
import { useRegistrationForm, type RegistrationActions } from "./useRegistrationForm";

type AuthPanelProps = RegistrationActions & {
  /** A stored session is being restored. */
  bootstrapping: boolean;
  authenticating: boolean;
  sendingRegistrationCode: boolean;
  error: string;
  onLogin: (identifier: string, password: string) => void;
};

/** Holds the state of both forms, so that nothing typed is lost on the way from one to the other. */
export function AuthPanel(props: AuthPanelProps) {
  const { bootstrapping, authenticating, sendingRegistrationCode, error, onLogin } = props;
  const router = useRouter();
  const { colors } = useTheme();
  const loading = bootstrapping || authenticating;
  const panel = useAuthPanelUX(error);
  const { mode, visibleError, setLocalError } = panel;
  const page = useRef<ScrollViewInstance>(null);
  useBackButton(() => panel.selectMode("login"), mode === "register" && !loading);
  const closePhoneRegion = () => panel.setLoginPhoneRegionOpen(false);
  const login = useLoginForm({ loading, setLocalError, onLogin, closePhoneRegion });
  const registration = useRegistrationForm({ ...props, loading, setLocalError });
  const accountProps = (form: typeof login | typeof registration) => ({
    loading,
    visibleError,
    kind: form.kind,
    onKindChange: form.selectKind,
    email: form.email,
    onEmailChange: form.setEmail,
    phone: form.phone,
    onPhoneChange: form.setPhone,
    phoneCallingCode: form.phoneCallingCode,
    onPhoneCallingCodeChange: (callingCode: string) => {
      form.setPhoneCallingCode(callingCode);
      setLocalError("");
    },
  });

  return (
    <KeyboardSafeAreaView style={[styles.page, { backgroundColor: colors.surface }]}>
      <View style={StyleSheet.absoluteFill} pointerEvents="none">
        <Presentation name="Background" enabled={false} data={{}} />
      </View>
      <ScrollArea ref={page} contentContainerClassName="grow items-center px-5">
        <View className="w-full max-w-[420px] grow">
          <View className="grow justify-center py-4">
            <AuthBrand mode={mode} />
            <ProductSurface variant="card" className="mt-5 p-5">
              {mode === "login" ? (
                <LoginForm
                  {...accountProps(login)}
                  phoneRegionOpen={panel.loginPhoneRegionOpen}
                  onPhoneRegionOpenChange={panel.setLoginPhoneRegionOpen}
                  password={login.password}
                  onPasswordChange={login.setPassword}
                  canSubmit={login.canSubmit}
                  onSubmit={login.submit}
                  onRecoverPassword={() => router.navigate("/forgot-password")}
                />
              ) : (
                <RegistrationForm
                  {...accountProps(registration)}
                  phoneRegionOpen={panel.registrationPhoneRegionOpen}
                  onPhoneRegionOpenChange={panel.setRegistrationPhoneRegionOpen}
                  sendingRegistrationCode={sendingRegistrationCode}
                  verificationCode={registration.verificationCode}
                  onVerificationCodeChange={registration.setVerificationCode}
                  password={registration.password}
                  onPasswordChange={registration.setPassword}
                  confirmPassword={registration.confirmPassword}
                  onConfirmPasswordChange={registration.setConfirmPassword}
                  inviteCode={registration.inviteCode}
                  inviteCodeError={registration.inviteCodeError}
                  onInviteCodeBlur={registration.onInviteCodeBlur}
                  onInviteCodeChange={registration.setInviteCode}
                  canSendCode={registration.canSendCode}
                  canSubmit={registration.canSubmit}
                  sendCodeLabel={registration.sendCodeLabel}
                  onSendCode={() => void registration.sendCode()}
                  onSubmit={registration.submit}
                />
              )}
            </ProductSurface>
            <ModeLine
              mode={mode}
              disabled={loading}
              onSelect={(next) => {
                panel.selectMode(next);
                page.current?.scrollTo({ y: 0, animated: false });
              }}
            />
          </View>
          <Agreement mode={mode} />
        </View>
      </ScrollArea>
    </KeyboardSafeAreaView>
  );
}

type ModeLineProps = { mode: AuthMode; disabled: boolean; onSelect: (mode: AuthMode) => void };

function ModeLine({ mode, disabled, onSelect }: ModeLineProps) {
  const { t } = useTranslation();
  const other = mode === "login" ? "register" : "login";
  return (
    <View className="mt-1 flex-row items-center justify-center">
      <ProductText tone="secondary">{t(mode === "login" ? "auth.noAccount" : "auth.hasAccount")}</ProductText>
      <Pressable
        accessibilityRole="button"
        disabled={disabled}
        onPress={() => onSelect(other)}
        className="min-h-11 justify-center px-2 active:opacity-65"
      >
        <ProductText role="label" tone={disabled ? "muted" : "accent"}>
          {t(`auth.${other}`)}
        </ProductText>
      </Pressable>
    </View>
  );
}

function Agreement({ mode }: { mode: AuthMode }) {
  const { t } = useTranslation();
  const router = useRouter();
  const link = (label: string, address: "/terms" | "/privacy") => (
    <ProductText
      accessibilityRole="link"
      role="caption"
      tone="secondary"
      className="underline"
      onPress={() => router.navigate(address)}
    >
      {label}
    </ProductText>
  );
  return (
    <View className="items-center gap-1 pb-3">
      <ProductText role="caption" tone="muted" className="max-w-[270px] text-center">
        {t(mode === "login" ? "auth.agreementPrefix" : "auth.registerAgreementPrefix")}
        {link(t("auth.termsLink"), "/terms")}
        {t("auth.agreementJoiner")}
        {link(t("auth.privacyLink"), "/privacy")}
      </ProductText>
      <ProductText role="caption" tone="muted">
        {t("onboarding.brandSubtitle")}
      </ProductText>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
