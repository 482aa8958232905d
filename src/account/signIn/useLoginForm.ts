/*
 * Holds what is typed into the login form and turns it into one identifier for onLogin. The email
 * and the phone have separate states, and the kind picks which of them counts.
 */
import { useState } from "react";
import { useTranslation } from "@/core/i18n";
import { buildE164Phone, e164PhonePattern, phoneRegionOptions, type AccountKind } from "./accountRules";

type LoginFormInput = {
  loading: boolean;
  setLocalError: (text: string) => void;
  onLogin: (identifier: string, password: string) => void;
  closePhoneRegion: () => void;
};

export function useLoginForm({ loading, setLocalError, onLogin, closePhoneRegion }: LoginFormInput) {
  const { t } = useTranslation();
  const [kind, setKind] = useState<AccountKind>("phone");
  const [email, setEmail] = useState("");
  const [phone, setPhone] = useState("");
  // Starts with the first region in the list, which therefore must not be empty.
  const [phoneCallingCode, setPhoneCallingCode] = useState<string>(phoneRegionOptions[0].callingCode);
  const [password, setPassword] = useState("");
  const account = (kind === "email" ? email : phone).trim();
  // Trimming serves only the test for blanks: a password of two spaces is refused, but " a " is
  // passed to onLogin with its spaces.
  const canSubmit = !loading && account !== "" && password.trim() !== "";

  return {
    kind,
    // Clears the error and closes the region choice, as both may belong to the field that
    // disappears. The typed texts stay.
    selectKind(next: AccountKind) {
      setKind(next);
      setLocalError("");
      closePhoneRegion();
    },
    email,
    setEmail,
    phone,
    setPhone,
    phoneCallingCode,
    setPhoneCallingCode,
    password,
    setPassword,
    canSubmit,
    submit() {
      // The keyboard's own button can't be disabled.
      if (!canSubmit) return;
      const identifier = kind === "email" ? account : buildE164Phone(phoneCallingCode, phone);
      const numberFits = kind === "email" || e164PhonePattern.test(identifier);
      // A number that fits also clears the error of an earlier attempt. An email address is never
      // held against the phone pattern.
      setLocalError(numberFits ? "" : t("auth.selectRegionAndPhone"));
      if (numberFits) onLogin(identifier, password);
    },
  };
}
