/*
 * Tables of cases that pin down how typed accounts, registrations and invite codes are normalized
 * and checked. Where a function returns a message, a fake translator returns the key, so the tests
 * compare reasons and not translated text.
 */
import {
  buildE164Phone,
  e164PhonePattern,
  emailPattern,
  inviteCodeProblem,
  registrationValidationError,
  type Registration,
} from "./accountRules";

const keyOf = (key: string) => key.replace("auth.", "");

// The pattern takes 8 to 15 digits after the plus. "+82" with "12345" gives 7 and is too short;
// "+86" with 14 digits gives 16 and is too long.
test.each([
  ["+86", "138 0013-8000", true],
  ["+1", "(415) 555 2671 ext", true],
  ["+81", "090-1234-5678", true],
  ["+82", "12345", false],
  ["+86", "12345678901234", false],
])("%s %s can be a phone number: %s", (callingCode, number, valid) => {
  expect(e164PhonePattern.test(buildE164Phone(callingCode, number))).toBe(valid);
});

// For "+81", "090-1234-5678" first becomes "+8109012345678", then loses the 0 after the calling
// code. The +39 number keeps its 0, because that code isn't among the regions and nothing is
// stripped.
test.each([
  ["+86", "+1 415 555 2671", "+14155552671"],
  ["+86", "(+1) 415 555 2671", "+14155552671"],
  ["+86", "001 415 555 2671", "+14155552671"],
  ["+1", "1 (415) 555-2671", "+14155552671"],
  ["+1", "(415) 555-2671", "+14155552671"],
  ["+81", "090-1234-5678", "+819012345678"],
  ["+81", "90 1234 5678", "+819012345678"],
  ["+86", "+81 (0)90 1234 5678", "+819012345678"],
  ["+82", "8201012345678", "+821012345678"],
  ["+86", "+39 06 1234 5678", "+390612345678"],
])("%s %s is reached from abroad at %s", (callingCode, number, full) => {
  expect(buildE164Phone(callingCode, number)).toBe(full);
});

test.each([
  ["a@b.c", true],
  ["a@b..c.", true],
  ["a@b", false],
  ["a@.c", false],
  ["a@b@c.d", false],
  ["a\u3000b@c.d", false],
])("%j can be an e-mail address: %s", (address, valid) => {
  expect(emailPattern.test(address)).toBe(valid);
});

// Several rows break two rules at once to fix the order of the checks: account, verification code,
// then password. The 72-byte limit counts UTF-8: 24 characters of 3 bytes just fit, 25 make 75.
test.each<[string, Partial<Registration>]>([
  ["", {}],
  ["e164PhoneRequired", { phone: "13800138000", password: "" }],
  ["validEmailRequired", { kind: "email", email: "zhou" }],
  ["verificationCodeRequired", { verificationCode: " ", password: "" }],
  ["passwordTooShort", { password: "  12345  " }],
  ["", { password: " 123456 " }],
  ["", { password: "记".repeat(24) }],
  ["passwordTooLong", { password: "记".repeat(25) }],
  ["passwordTooLong", { password: "a".repeat(73) }],
  ["passwordMismatch", { confirmPassword: "another" }],
])("%j is what is wrong with %j", (problem, change) => {
  const { password = "secret" } = change;
  const account = { kind: "phone", email: "", phone: "+8613800138000", verificationCode: "1" } as const;
  // `change` is spread last so that a row can override the confirmation, which otherwise equals
  // the password.
  expect(registrationValidationError({ ...account, password, confirmPassword: password, ...change }, keyOf)).toBe(
    problem,
  );
});

// "O" is also too short, but the character check runs first and decides the reason.
test.each([
  ["", ""],
  ["2345ABCZ", ""],
  ["2345ABC", "inviteCodeLength"],
  ["O", "inviteCodeCharacters"],
  ["2345ABC1", "inviteCodeCharacters"],
])("invite code %j: %j", (code, problem) => expect(inviteCodeProblem(code, keyOf)).toBe(problem));
