/*
 * Draws the fields for a new account: phone or email, verification code, password and a folded
 * invite code. Like the login form it keeps no values of its own, so everything typed goes to the
 * caller and comes back as props. The action that sends the code sits inside whichever account
 * field is shown, and registering goes through the button at the end, since the password field
 * gets no submit handler here.
 */
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductDisclosure, ProductText, ProductTextField } from "@/presentation/kit";
import type { AccountKind } from "./accountRules";
import { FieldAction } from "./FieldAction";
import { FormError } from "./FormError";
import { PasswordField } from "./PasswordField";
import { PhoneRegionInput } from "./PhoneRegionInput";
import { SegmentedControl } from "./SegmentedControl";

export type RegistrationFormProps = {
  loading: boolean;
  /**
   * Changes the main button's label to the processing text, but neither locks the fields nor sets
   * the button's busy state; those follow loading alone. The user can therefore go on typing while
   * a code is on its way.
   */
  sendingRegistrationCode: boolean;
  visibleError: string;
  kind: AccountKind;
  onKindChange: (kind: AccountKind) => void;
  email: string;
  onEmailChange: (text: string) => void;
  phone: string;
  onPhoneChange: (text: string) => void;
  phoneCallingCode: string;
  onPhoneCallingCodeChange: (callingCode: string) => void;
  phoneRegionOpen: boolean;
  onPhoneRegionOpenChange: (open: boolean) => void;
  verificationCode: string;
  onVerificationCodeChange: (text: string) => void;
  password: string;
  onPasswordChange: (text: string) => void;
  confirmPassword: string;
  /**
   * Called by the password field with the same text as onPasswordChange, as there is no second
   * field to type into.
   */
  onConfirmPasswordChange: (text: string) => void;
  inviteCode: string;
  /**
   * An empty string shows nothing. Any other text stands below the disclosure, not in it, so it
   * can be read even when the invite code is folded away, and a screen reader announces it
   * politely.
   */
  inviteCodeError: string;
  /**
   * Runs when the invite field loses focus, which gives the caller a moment to judge a finished
   * code instead of every keystroke.
   */
  onInviteCodeBlur: () => void;
  onInviteCodeChange: (text: string) => void;
  /**
   * The one condition on the send action: neither loading nor an unfinished sending is added here,
   * so the caller has to count them in.
   */
  canSendCode: boolean;
  canSubmit: boolean;
  /**
   * Comes ready to show, so a text that changes over time is the caller's to update.
   */
  sendCodeLabel: string;
  onSendCode: () => void;
  onSubmit: () => void;
};

export function RegistrationForm(props: RegistrationFormProps) {
  const { loading, kind } = props;
  const { t } = useTranslation();
  // Used for the label only. With loading false and a code being sent, the button reads as
  // processing while its own busy prop stays false.
  const busy = loading || props.sendingRegistrationCode;
  // Built once and handed to either field, as trailing for the email and as right for the phone,
  // so both kinds send the code under the same condition.
  const sendCode = <FieldAction label={props.sendCodeLabel} disabled={!props.canSendCode} onPress={props.onSendCode} />;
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
          label={t("auth.account")}
          accessibilityLabel={t("auth.email")}
          placeholder={t("auth.emailPlaceholder")}
          value={props.email}
          onChangeText={props.onEmailChange}
          editable={!loading}
          keyboardType="email-address"
          autoComplete="email"
          autoCapitalize="none"
          autoCorrect={false}
          trailing={sendCode}
        />
      ) : (
        <PhoneRegionInput
          label={t("auth.account")}
          phone={props.phone}
          onPhoneChange={props.onPhoneChange}
          callingCode={props.phoneCallingCode}
          onCallingCodeChange={props.onPhoneCallingCodeChange}
          open={props.phoneRegionOpen}
          onOpenChange={props.onPhoneRegionOpenChange}
          loading={loading}
          right={sendCode}
        />
      )}
      <ProductTextField
        label={t("auth.verificationCode")}
        placeholder={t("auth.verificationCodePlaceholder")}
        value={props.verificationCode}
        onChangeText={props.onVerificationCodeChange}
        editable={!loading}
        keyboardType="number-pad"
        autoComplete="one-time-code"
      />
      <PasswordField
        label={t("auth.setPassword")}
        showLabel={t("auth.showPassword")}
        hideLabel={t("auth.hidePassword")}
        placeholder={t("auth.setPasswordPlaceholder")}
        value={props.password}
        onChangeText={(text) => {
          // Both callbacks get the same text within one event, so a caller that compares the two
          // values finds them equal after each keystroke.
          props.onPasswordChange(text);
          // It can be looked at here, so it is typed only once.
          props.onConfirmPasswordChange(text);
        }}
        editable={!loading}
        autoComplete="new-password"
      />
      <View className="-my-2">
        <ProductDisclosure title={t("auth.inviteCode")}>
          <View className="pb-2">
            <ProductTextField
              accessibilityLabel={t("auth.inviteCode")}
              placeholder={t("auth.inviteCodePlaceholder")}
              value={props.inviteCode}
              onChangeText={props.onInviteCodeChange}
              onBlur={props.onInviteCodeBlur}
              editable={!loading}
              autoCapitalize="characters"
              autoCorrect={false}
            />
          </View>
        </ProductDisclosure>
        {props.inviteCodeError ? (
          <ProductText role="caption" aria-live="polite" tone="accent" className="mb-2">
            {props.inviteCodeError}
          </ProductText>
        ) : null}
      </View>
      <FormError text={props.visibleError} />
      <ProductButton
        pill
        icon="user-plus"
        label={t(busy ? "auth.processing" : "auth.register")}
        busy={loading}
        action={{ accessibilityLabel: t("auth.register"), disabled: !props.canSubmit, onPress: props.onSubmit }}
      />
    </View>
  );
}
