/*
 * Lays out the registration fields, with the button that sends the code placed inside the account
 * field. Values and permissions come in through props, and edits and presses go back through
 * callbacks, so the form keeps no state and makes no checks. Typing a password fills in its
 * confirmation too. The invite code's error has its own place, apart from the general error above
 * the submit button.
 */
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductDisclosure, ProductText, ProductTextField } from "@/ui/kit";
import { AccountField, type AccountFieldProps } from "./AccountField";
import { FieldAction } from "./FieldAction";
import { FormError } from "./FormError";
import { PasswordField } from "./PasswordField";

type RegistrationFormProps = AccountFieldProps & {
  /**
   * Doesn't lock the fields, which follow `loading` alone, so the user can go on typing while a
   * code is on its way.
   */
  sendingRegistrationCode: boolean;
  visibleError: string;
  verificationCode: string;
  onVerificationCodeChange: (text: string) => void;
  password: string;
  onPasswordChange: (text: string) => void;
  /**
   * No field here displays this value; it is written together with `password`.
   */
  confirmPassword: string;
  onConfirmPasswordChange: (text: string) => void;
  inviteCode: string;
  /**
   * Rendered outside the disclosure, so it doesn't depend on the invite field being unfolded. An
   * empty string renders nothing.
   */
  inviteCodeError: string;
  onInviteCodeBlur: () => void;
  onInviteCodeChange: (text: string) => void;
  /**
   * Decided by the caller, which can hold back the button for a running request, a waiting time or
   * an empty account.
   */
  canSendCode: boolean;
  canSubmit: boolean;
  /**
   * Changes with the state of the request: in `useRegistrationForm` it is the sending text, the
   * seconds left such as "42s", or the invitation to send a code.
   */
  sendCodeLabel: string;
  onSendCode: () => void;
  onSubmit: () => void;
};

export function RegistrationForm(props: RegistrationFormProps) {
  const { loading } = props;
  const { t } = useTranslation();
  // Affects the submit button's label alone. The button's `busy` prop gets `loading`, so sending a
  // code changes the words without marking the button as busy.
  const busy = loading || props.sendingRegistrationCode;
  const sendCode = <FieldAction label={props.sendCodeLabel} disabled={!props.canSendCode} onPress={props.onSendCode} />;
  return (
    <View className="gap-3">
      <AccountField {...props} label={t("auth.account")} trailing={sendCode} />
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
          props.onPasswordChange(text);
          // The user can make the password visible here, so they don't have to type it twice.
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
