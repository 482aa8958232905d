/*
 * Lets people register, sign in, renew or end a session, reset a password and delete their
 * account. Registration and reset take two calls: the first stores a code in a map kept per
 * server, the second must bring the same code back, which uses it up. Registration and login both
 * end in `signIn`, which opens the session. Checks that can refuse a request come before the code
 * is spent or an account changed, so a refused request can be corrected and sent again.
 */
import { randomInt } from "node:crypto";
import { Code, ConnectError } from "@connectrpc/connect";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { createFirstBeings } from "./beings";
import { legacyAccess } from "./legacy";
import { leavePeople } from "./social";
import { acceptInvitation, requireInviter } from "./wallet/invitations";

const CODE_AGAIN_AFTER_MS = 60_000;
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/**
 * Eight to fifteen digits after the plus, the first of them not 0; spaces and dashes are refused.
 */
const E164_PHONE = /^\+[1-9]\d{7,14}$/;

type Purpose = "registration" | "password_reset";

/** The latest verification codes, by purpose and recipient. */
const codes = keptWith((_server: Companion) => new Map<string, { code: string; nextAt: number }>());

/** The oldest app version that may still be used. */
export const compatibility = keptWith((_server: Companion) => ({ minimumSupportedAppVersion: "" }));

/**
 * The key names the account, so that a code works however the user writes the address. During registration there is no
 * account yet, and the address counts.
 */
const codeKey = (server: Companion, purpose: Purpose, recipient: string) =>
  `${purpose}:${server.findAccount(recipient)?.id ?? recipient.toLowerCase()}`;

/** The code that the person would read in the e-mail or text message. */
export function sentCode(server: Companion, recipient: string): string | undefined {
  const sentFor = (purpose: Purpose) => codes(server).get(codeKey(server, purpose, recipient))?.code;
  return sentFor("registration") ?? sentFor("password_reset");
}

function sendCode(server: Companion, purpose: Purpose, recipient: string) {
  const key = codeKey(server, purpose, recipient);
  const now = Date.now();
  const waiting = codes(server).get(key);
  // For 60 seconds a second request fails and the first code stays good. After that the new code
  // replaces it under the same key, so only the latest one works.
  if (waiting && waiting.nextAt > now) throw new ConnectError("asked again too soon", Code.ResourceExhausted);
  // The upper bound is exclusive: 100000 to 999999, so there are always six digits.
  const code = String(randomInt(100_000, 1_000_000));
  const nextAt = now + CODE_AGAIN_AFTER_MS;
  codes(server).set(key, { code, nextAt });
  server.print(`Code for ${recipient}: ${code}`);
  return { nextSendAvailableAt: BigInt(nextAt) };
}

/** A code is good once. */
function redeemCode(server: Companion, purpose: Purpose, recipient: string, code: string): boolean {
  const key = codeKey(server, purpose, recipient);
  // A wrong code leaves the stored one in place. A match deletes the entry and its waiting time
  // with it.
  return codes(server).get(key)?.code === code && codes(server).delete(key);
}

function checkPassword(password: string) {
  // The lower limit counts UTF-16 units, the upper one UTF-8 bytes: 24 Chinese characters make 72
  // bytes and pass, 25 make 75 and don't.
  if (password.length < 6 || Buffer.byteLength(password) > 72) throw refusal("auth.invalidPassword");
}

function checkRecipient(server: Companion, kind: "email" | "phone", recipient: string) {
  const valid = (kind === "email" ? EMAIL : E164_PHONE).test(recipient);
  if (!valid) throw refusal(kind === "email" ? "auth.invalidEmail" : "auth.invalidPhone");
  if (!server.findAccount(recipient)) return;
  throw refusal(kind === "email" ? "auth.emailTaken" : "auth.phoneTaken", Code.AlreadyExists);
}

interface Registration {
  password: string;
  verificationCode: string;
  inviteCode: string;
}

function register(server: Companion, kind: "email" | "phone", recipient: string, request: Registration) {
  checkRecipient(server, kind, recipient);
  checkPassword(request.password);
  const inviter = requireInviter(server, request.inviteCode);
  // Must come before `addAccount`: as soon as `findAccount` knows the recipient, `codeKey` uses
  // the account's id and would miss the code stored under the address.
  if (!redeemCode(server, "registration", recipient, request.verificationCode)) {
    throw refusal("auth.verificationInvalid");
  }
  const account = server.addAccount(request.password, { [kind]: recipient, minor_mode_prompt_pending: true });
  createFirstBeings(server, account);
  if (inviter) acceptInvitation(server, inviter, account);
  return signIn(server, account);
}

function signIn(server: Companion, account: Account) {
  return { ...server.sessions.open(account), user: { userId: account.id }, ...legacyAccess(account) };
}

export const auth: Feature = {
  openCalls: {
    async login({ identifier, password, requestId, client }, { server }) {
      const account = server.findAccount(identifier);
      // An unknown identifier gives undefined here, so it gets the same refusal as a wrong
      // password.
      if (account?.password !== password) {
        throw refusal("auth.invalidCredentials", Code.PermissionDenied, { requestId });
      }
      account.language = client?.language || account.language;
      // After a lost answer the app asks again: that must not replace the session just opened.
      return { ...(await account.once(requestId, () => signIn(server, account))), requestId };
    },
    registerWithEmail: (request, { server }) => register(server, "email", request.email, request),
    registerWithPhone: (request, { server }) => register(server, "phone", request.phone, request),
    sendRegistrationEmailCode({ email }, { server }) {
      checkRecipient(server, "email", email);
      return sendCode(server, "registration", email);
    },
    sendRegistrationPhoneCode({ phone }, { server }) {
      checkRecipient(server, "phone", phone);
      return sendCode(server, "registration", phone);
    },
    // The answer is the same for an unknown account: it must not tell who is registered.
    sendPasswordResetCode: ({ identifier }, { server }) => sendCode(server, "password_reset", identifier),
    resetPasswordWithCode({ identifier, verificationCode, password }, { server }) {
      checkPassword(password);
      const account = server.findAccount(identifier);
      // The code is checked first and spent even if there is no account. Both cases give the same
      // reason.
      if (!redeemCode(server, "password_reset", identifier, verificationCode) || !account) {
        throw refusal("auth.passwordResetInvalid");
      }
      account.password = password;
      // Whoever was signed in with the old password has to sign in again, on every device.
      server.sessions.endAll(account, "unauthenticated");
      return {};
    },
    refreshSession({ refreshToken }, { server }) {
      const tokens = server.sessions.refresh(refreshToken);
      if (!tokens) throw refusal("auth.sessionExpired", Code.Unauthenticated);
      return tokens;
    },
    logout({ refreshToken }, { server }) {
      server.sessions.end(refreshToken);
      return {};
    },
    checkClientCompatibility({ client }, { server }) {
      const { minimumSupportedAppVersion } = compatibility(server);
      const ok = !isOlder(client?.appVersion ?? "", minimumSupportedAppVersion);
      return { ok, minimumSupportedAppVersion };
    },
  },
  calls: {
    deleteAccount({ password }, { server, account }) {
      if (password !== account.password) throw refusal("auth.invalidCredentials", Code.PermissionDenied);
      deleteAccount(server, account);
      return {};
    },
  },
};

export function deleteAccount(server: Companion, account: Account): void {
  server.sessions.endAll(account, "unauthenticated");
  server.accounts.delete(account.id);
  leavePeople(server, account);
}

/**
 * Compares part by part as numbers, and the first difference decides: "1.10" against "1.9" gives
 * 0, then 1, so it isn't older, though it would sort first as text. A part that is missing or not
 * a number counts as 0, so "1.2" is older than "1.2.1". Parts beyond the length of `than` are
 * ignored.
 */
function isOlder(version: string, than: string): boolean {
  const [numbers, others] = [version, than].map((text) => text.split(".").map(Number));
  const difference = others!.map((other, place) => (numbers![place] || 0) - (other || 0)).find((value) => value !== 0);
  return (difference ?? 0) < 0;
}
