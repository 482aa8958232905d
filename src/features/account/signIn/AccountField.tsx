import type { ReactNode } from "react";
import { useTranslation } from "@/core/i18n";
import { ProductTextField, SegmentedControl } from "@/ui/kit";
import type { AccountKind } from "./accountRules";
import { PhoneRegionInput } from "./PhoneRegionInput";

/** The account fields that the sign-in and the registration form share. */
export type AccountFieldProps = {
  loading: boolean;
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
};

/** A phone number or an e-mail address, and the choice between the two. */
export function AccountField(props: AccountFieldProps & { label: string; trailing?: ReactNode }) {
  const { loading, kind, label, trailing } = props;
  const { t } = useTranslation();
  return (
    <>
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
          label={label}
          accessibilityLabel={t("auth.email")}
          placeholder={t("auth.emailPlaceholder")}
          value={props.email}
          onChangeText={props.onEmailChange}
          editable={!loading}
          keyboardType="email-address"
          autoComplete="email"
          autoCapitalize="none"
          autoCorrect={false}
          trailing={trailing}
        />
      ) : (
        <PhoneRegionInput
          label={label}
          phone={props.phone}
          onPhoneChange={props.onPhoneChange}
          callingCode={props.phoneCallingCode}
          onCallingCodeChange={props.onPhoneCallingCodeChange}
          open={props.phoneRegionOpen}
          onOpenChange={props.onPhoneRegionOpenChange}
          loading={loading}
          right={trailing}
        />
      )}
    </>
  );
}
