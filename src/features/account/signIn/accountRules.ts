import type { Translate } from "@/core/i18n";

export type AccountKind = "phone" | "email";

/** The countries whose phone numbers can sign in; the first stands in for an unknown calling code. */
export const phoneRegionOptions = [
  { labelKey: "auth.regions.china", callingCode: "+86" },
  { labelKey: "auth.regions.northAmerica", callingCode: "+1" },
  { labelKey: "auth.regions.japan", callingCode: "+81" },
  { labelKey: "auth.regions.korea", callingCode: "+82" },
] as const;

/** Accepts everything that may be an address. Whether it exists only shows when the code arrives there. */
export const emailPattern = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/**
 * New accounts are stored with a lowercase address: keyboards often capitalize its first letter, and users don't repeat
 * that when they sign in.
 */
export const emailAddress = (typed: string) => typed.trim().toLowerCase();
export const e164PhonePattern = /^\+[1-9][0-9]{7,14}$/;

/**
 * Users type numbers with spaces, dashes and brackets, and autofill adds the calling code, with or without its plus.
 * That can be told apart, because no number in these countries begins with its own calling code. A 0 before the number
 * is only for calls within the country and is removed.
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

/** The first reason why the registration can't be sent, or "". */
export function registrationValidationError(registration: Registration, t: Translate): string {
  const password = registration.password.trim();
  const problem = accountProblem(registration, t);
  if (problem) return problem;
  if (!registration.verificationCode.trim()) return t("auth.verificationCodeRequired");
  if (password.length < 6) return t("auth.passwordTooShort");
  // The server's password hash ignores everything after 72 bytes.
  if (utf8ByteLength(password) > 72) return t("auth.passwordTooLong");
  if (password !== registration.confirmPassword.trim()) return t("auth.passwordMismatch");
  return "";
}

/**
 * Why an invite code, given in capitals, is invalid. Returns "" for a valid code and for none, since the code is
 * optional.
 */
export function inviteCodeProblem(code: string, t: Translate): string {
  if (/[^2-9A-HJ-NP-Z]/.test(code)) return t("auth.inviteCodeCharacters");
  return code === "" || code.length === 8 ? "" : t("auth.inviteCodeLength");
}
