import type { Translate } from "@/core/i18n";

export type AccountKind = "phone" | "email";

/** The countries whose phone numbers can sign in; the first stands in for an unknown calling code. */
export const phoneRegionOptions = [
  { labelKey: "auth.regions.china", callingCode: "+86" },
  { labelKey: "auth.regions.northAmerica", callingCode: "+1" },
  { labelKey: "auth.regions.japan", callingCode: "+81" },
  { labelKey: "auth.regions.korea", callingCode: "+82" },
] as const;

/** Lets through whatever may be an address: the server knows better, and so does the mail that arrives or doesn't. */
export const emailPattern = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/** New accounts are known by a small address: phones like to begin it with a capital, and nobody types that again. */
export const emailAddress = (typed: string) => typed.trim().toLowerCase();
export const e164PhonePattern = /^\+[1-9][0-9]{7,14}$/;

/**
 * People write numbers with spaces, dashes and brackets, and phones fill them in with the calling code, with or without
 * its plus. No number within these countries begins as its own calling code does. The 0 before a number is for calls
 * within the country.
 */
export function buildE164Phone(callingCode: string, number: string): string {
  const digits = number.replace(/[^0-9]/g, "");
  const isWhole = number.includes("+") || `+${digits}`.startsWith(callingCode);
  const full = isWhole ? `+${digits}` : digits.startsWith("00") ? `+${digits.slice(2)}` : callingCode + digits;
  const region = phoneRegionOptions.find((one) => full.startsWith(one.callingCode));
  return region ? region.callingCode + full.slice(region.callingCode.length).replace(/^0+/, "") : full;
}

const utf8ByteLength = (text: string) => new TextEncoder().encode(text).length;

export type Account = {
  kind: AccountKind;
  email: string;
  /** With its calling code. */
  phone: string;
};

export type Registration = Account & {
  password: string;
  confirmPassword: string;
  verificationCode: string;
};

export function accountProblem({ kind, email, phone }: Account, t: Translate): string {
  if (kind === "email") return emailPattern.test(email.trim()) ? "" : t("auth.validEmailRequired");
  return e164PhonePattern.test(phone) ? "" : t("auth.e164PhoneRequired");
}

/** The first thing that keeps an account and its new password from being sent, or "". */
export function registrationValidationError(registration: Registration, t: Translate): string {
  const password = registration.password.trim();
  const problem = accountProblem(registration, t);
  if (problem) return problem;
  if (!registration.verificationCode.trim()) return t("auth.verificationCodeRequired");
  if (password.length < 6) return t("auth.passwordTooShort");
  // The server's hash reads no further.
  if (utf8ByteLength(password) > 72) return t("auth.passwordTooLong");
  if (password !== registration.confirmPassword.trim()) return t("auth.passwordMismatch");
  return "";
}

/** What is wrong with an invite code in capitals; an empty one is none, which is fine. */
export function inviteCodeProblem(code: string, t: Translate): string {
  if (/[^2-9A-HJ-NP-Z]/.test(code)) return t("auth.inviteCodeCharacters");
  return code === "" || code.length === 8 ? "" : t("auth.inviteCodeLength");
}
