import { companionRPCErrorReason } from "@/core/rpc/failureTexts";
import { showFailure } from "../server/saving";

/** The user can correct these errors in the form, so their text is shown there and not as a toast. */
const INLINE_REASONS = new Set([
  "auth.invalidCredentials",
  "auth.accountUnavailable",
  "auth.invalidEmail",
  "auth.invalidPhone",
  "auth.invalidPassword",
  "auth.invalidInviteCode",
  "auth.emailTaken",
  "auth.phoneTaken",
  "auth.verificationInvalid",
  "auth.passwordResetInvalid",
  "minorMode.passwordFormat",
  "minorMode.passwordIncorrect",
]);

/** The text to keep inline, or "" when the failure was shown as a toast instead. */
export function reportAuthFailure(failure: unknown, text: string): string {
  if (INLINE_REASONS.has(companionRPCErrorReason(failure))) return text;
  showFailure(text);
  return "";
}
