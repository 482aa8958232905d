/*
 * Draws the fields for signing in with a phone number or an email address and a password. It keeps
 * no state: values come down through the props, and each edit goes back up through the matching
 * callback. The kind decides which of the two account fields is mounted, so text typed into the
 * other one survives a switch only because the caller holds it.
 */
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductText, ProductTextField } from "@/presentation/kit";
import type { AccountKind } from "./accountRules";
import { FormError } from "./FormError";
import { PasswordField } from "./PasswordField";
import { PhoneRegionInput } from "./PhoneRegionInput";
import { SegmentedControl } from "./SegmentedControl";

export type LoginFormProps = {
  /**
   * While true, the account and password fields are told not to take edits and the recovery link
   * is disabled. The button's visible label changes too, but its accessibility label stays that of
   * logging in.
   */
  loading: boolean;
  visibleError: string;
  kind: AccountKind;
  onKindChange: (kind: AccountKind) => void;
  email: string;
  onEmailChange: (text: string) => void;
  phone: string;
  onPhoneChange: (text: string) => void;
  phoneCallingCode: string;
  onPhoneCallingCodeChange: (callingCode: string) => void;
  /**
   * Whether the region choice is open is the caller's to hold, so it can also be closed from
   * outside the phone field, as useLoginForm does through closePhoneRegion when the kind changes.
   */
  phoneRegionOpen: boolean;
  onPhoneRegionOpenChange: (open: boolean) => void;
  password: string;
  onPasswordChange: (text: string) => void;
  /**
   * This disables the button and nothing else. It has to be false while loading, since the form
   * doesn't add that condition itself.
   */
  canSubmit: boolean;
  /**
   * Called by the button and also by the keyboard's go key in the password field. The key ignores
   * canSubmit, so the callback must check for itself whether it may go on.
   */
  onSubmit: () => void;
  onRecoverPassword: () => void;
};

export function LoginForm(props: LoginFormProps) {
  const { loading, kind } = props;
  const { t } = useTranslation();
  return (
    <View className="gap-4">
      <SegmentedControl
        value={kind}
        options={[
          { value: "phone", label: t("auth.phone") },
          { value: "email", label: t("auth.email") },
        ]}
        onChange={props.onKindChange}
      />
      {kind === "email" ? (
        <ProductTextField
          label={t("auth.email")}
          placeholder={t("auth.emailPlaceholder")}
          value={props.email}
          onChangeText={props.onEmailChange}
          editable={!loading}
          keyboardType="email-address"
          autoComplete="email"
          autoCapitalize="none"
          autoCorrect={false}
        />
      ) : (
        <PhoneRegionInput
          label={t("auth.phoneNumber")}
          phone={props.phone}
          onPhoneChange={props.onPhoneChange}
          callingCode={props.phoneCallingCode}
          onCallingCodeChange={props.onPhoneCallingCodeChange}
          open={props.phoneRegionOpen}
          onOpenChange={props.onPhoneRegionOpenChange}
          loading={loading}
        />
      )}
      <View>
        <PasswordField
          label={t("auth.password")}
          showLabel={t("auth.showPassword")}
          hideLabel={t("auth.hidePassword")}
          placeholder={t("auth.passwordPlaceholder")}
          value={props.password}
          onChangeText={props.onPasswordChange}
          editable={!loading}
          autoComplete="current-password"
          returnKeyType="go"
          onSubmitEditing={props.onSubmit}
        />
        <Pressable
          accessibilityRole="link"
          disabled={loading}
          onPress={props.onRecoverPassword}
          className="-mb-2 min-h-11 justify-center self-end active:opacity-65"
        >
          <ProductText tone="secondary" style={{ fontSize: 14, lineHeight: 21 }}>
            {t("auth.forgotPasswordQuestion")}
          </ProductText>
        </Pressable>
      </View>
      <FormError text={props.visibleError} />
      <ProductButton
        pill
        label={t(loading ? "auth.processing" : "auth.login")}
        busy={loading}
        action={{ accessibilityLabel: t("auth.login"), disabled: !props.canSubmit, onPress: props.onSubmit }}
      />
    </View>
  );
}
