/*
 * Holds the state of the registration form, sends verification codes and submits the account. The
 * account's kind selects the e-mail or the phone callback for both requests. Error texts go to the
 * caller through `setLocalError`, except the invite code's, which is derived from the code on each
 * render. The waiting time before another code is looked up by address.
 */
import { useState } from "react";
import { useTranslation } from "@/core/i18n";
import { noteNextCode, useNextCode } from "../codeTimes";
import {
  e164PhonePattern,
  emailAddress,
  emailPattern,
  inviteCodeProblem,
  registrationValidationError,
  type AccountKind,
} from "./accountRules";
import { useAccountInput } from "./useAccountInput";

/** Gives the next moment (epoch milliseconds) at which a code may be sent, or null when none was sent. */
type SendCode = (account: string) => Promise<number | null>;
type Register = (account: string, password: string, verificationCode: string, inviteCode: string) => void;

export type RegistrationActions = {
  onSendRegistrationEmailCode: SendCode;
  onSendRegistrationPhoneCode: SendCode;
  onRegisterWithEmail: Register;
  onRegisterWithPhone: Register;
};

type RegistrationFormInput = RegistrationActions & {
  loading: boolean;
  sendingRegistrationCode: boolean;
  setLocalError: (text: string) => void;
};

export function useRegistrationForm(input: RegistrationFormInput) {
  const { loading, sendingRegistrationCode, setLocalError } = input;
  const { t } = useTranslation();
  const { fields, setKind, typed, fullPhone } = useAccountInput();
  const { kind } = fields;
  // Normalized once here, so the check, the waiting time, the code request and the registration
  // all use the same lowercase address.
  const email = emailAddress(fields.email);
  const [verificationCode, setVerificationCode] = useState("");
  const [password, setPassword] = useState("");
  const [confirmPassword, setConfirmPassword] = useState("");
  const [inviteCode, setInviteCode] = useState("");
  // Keeps the invite error hidden until the field loses focus or the form is submitted. Otherwise
  // a valid code would show a length error while its first seven characters are being typed.
  const [inviteTouched, setInviteTouched] = useState(false);
  const address = kind === "email" ? email : fullPhone;
  const secondsLeft = useNextCode(address);

  const idle = !loading && !sendingRegistrationCode;
  const inviteProblem = inviteCodeProblem(inviteCode, t);
  const waitLabel = secondsLeft > 0 ? `${secondsLeft}s` : t("auth.sendVerificationCode");

  async function sendCode() {
    setLocalError("");
    if (kind === "email" && !emailPattern.test(email)) return setLocalError(t("auth.validEmailRequired"));
    if (kind === "phone" && !e164PhonePattern.test(fullPhone)) return setLocalError(t("auth.selectRegionAndPhone"));
    const send = kind === "email" ? input.onSendRegistrationEmailCode : input.onSendRegistrationPhoneCode;
    // `address` is the value from the render in which the button was pressed. If the user edits
    // the field during the request, the waiting time is still noted for the address the code was
    // requested for.
    noteNextCode(address, await send(address));
  }

  function submit() {
    // Comes before the checks so that a wrong invite code shows its reason even if its field never
    // lost focus. Both errors can then appear together.
    setInviteTouched(true);
    const registration = { kind, email, phone: fullPhone, password, confirmPassword, verificationCode };
    const problem = registrationValidationError(registration, t);
    // Also clears an earlier error, since `problem` is "" when the registration is valid.
    setLocalError(problem);
    if (problem || inviteProblem) return;
    if (kind === "email") input.onRegisterWithEmail(email, password, verificationCode, inviteCode);
    else input.onRegisterWithPhone(fullPhone, password, verificationCode, inviteCode);
  }

  return {
    ...fields,
    selectKind(next: AccountKind) {
      setKind(next);
      setLocalError("");
    },
    verificationCode,
    setVerificationCode,
    password,
    setPassword,
    confirmPassword,
    setConfirmPassword,
    inviteCode,
    // Capitalizes a to z alone, so " abcd2345 " becomes "ABCD2345". Other letters stay as they are
    // and fail the character check; a plain `toUpperCase` would turn "ß" into "SS", which passes
    // it.
    setInviteCode: (text: string) => setInviteCode(text.trim().replace(/[a-z]/g, (letter) => letter.toUpperCase())),
    inviteCodeError: inviteTouched ? inviteProblem : "",
    onInviteCodeBlur: () => setInviteTouched(true),
    canSendCode: idle && secondsLeft === 0 && typed !== "",
    canSubmit: idle && [typed, verificationCode, password, confirmPassword].every((text) => text.trim() !== ""),
    sendCodeLabel: sendingRegistrationCode ? t("common.sending") : waitLabel,
    sendCode,
    submit,
  };
}
