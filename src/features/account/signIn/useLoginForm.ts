/*
 * Holds the state of the login form and decides when it may be sent. A submit goes through the
 * local check first, and `onLogin` is called when that passes. Switching the kind of account
 * clears the error and closes the region list.
 */
import { useState } from "react";
import { useTranslation } from "@/core/i18n";
import { e164PhonePattern, type AccountKind } from "./accountRules";
import { useAccountInput } from "./useAccountInput";

type LoginFormInput = {
  loading: boolean;
  setLocalError: (text: string) => void;
  onLogin: (identifier: string, password: string) => void;
  closePhoneRegion: () => void;
};

export function useLoginForm({ loading, setLocalError, onLogin, closePhoneRegion }: LoginFormInput) {
  const { t } = useTranslation();
  const { fields, setKind, typed, fullPhone } = useAccountInput();
  const [password, setPassword] = useState("");
  const canSubmit = !loading && typed !== "" && password.trim() !== "";

  return {
    ...fields,
    selectKind(next: AccountKind) {
      setKind(next);
      setLocalError("");
      closePhoneRegion();
    },
    password,
    setPassword,
    canSubmit,
    submit() {
      // The keyboard's own button can't be disabled.
      if (!canSubmit) return;
      const byEmail = fields.kind === "email";
      // Just phone numbers are checked for format. "+82" with "12345" gives "+8212345", which is
      // too short, so the error is set and `onLogin` isn't called.
      const numberFits = byEmail || e164PhonePattern.test(fullPhone);
      setLocalError(numberFits ? "" : t("auth.selectRegionAndPhone"));
      if (numberFits) onLogin(byEmail ? typed : fullPhone, password);
    },
  };
}
