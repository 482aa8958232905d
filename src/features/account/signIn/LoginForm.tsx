/*
 * Lays out the login fields, the link to password recovery, the error and the submit button. It
 * holds no state: values come in through props and each edit goes back through a callback.
 * `loading` locks the password field and the recovery link, and puts the button in its busy state.
 */
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductText } from "@/ui/kit";
import { AccountField, type AccountFieldProps } from "./AccountField";
import { FormError } from "./FormError";
import { PasswordField } from "./PasswordField";

type LoginFormProps = AccountFieldProps & {
  visibleError: string;
  password: string;
  onPasswordChange: (text: string) => void;
  /**
   * Disables the button, but not the keyboard's "go" key, which calls `onSubmit` directly. The
   * handler therefore has to check for itself, as `submit` in `useLoginForm` does.
   */
  canSubmit: boolean;
  onSubmit: () => void;
  onRecoverPassword: () => void;
};

export function LoginForm(props: LoginFormProps) {
  // Comes from `AccountFieldProps`, whose props are all passed on to `AccountField` in one spread.
  const { loading } = props;
  const { t } = useTranslation();
  return (
    <View className="gap-4">
      <AccountField {...props} label={t(props.kind === "email" ? "auth.email" : "auth.phoneNumber")} />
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
