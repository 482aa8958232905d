import { Code, ConnectError } from "@connectrpc/connect";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { readLocalUserProfile } from "@/data/projections/userProfile";
import { resetCompanionLocalDatabase } from "@/data/sync/pullSync";
import { showFeedback } from "../feedback/feedback";
import { exists, t } from "../i18n";
import { getCompanionClient } from "../rpc/client";
import { companionRPCErrorMessage, userErrorDetail } from "../rpc/failureTexts";
import type { AuthResponse } from "../rpc/gen/companion/v1/companion_pb";
import { newUserMessageID } from "../rpc/protocolErrors";
import { getConnectionMetadata } from "../settings/clientIdentity";
import { clearChatResumeSnapshot } from "../storage/chatResume";
import { reportAuthFailure } from "./authFailure";
import { currentSession, startNewSession, type SessionGuard } from "./guard";
import {
  applyAuthenticatedState,
  homeTarget,
  requireSession,
  requiresOnboarding,
  resetAuthState,
  SessionEnded,
} from "./lifecycle";
import {
  clearLegacyAccessToken,
  clearLegacyDisplayName,
  saveLegacyAccessToken,
  saveLegacyDisplayName,
  saveNeedsLegacyMigration,
  saveRefreshToken,
} from "./sessionKeys";
import { session, setSession, type ChatTarget, type SessionState } from "./state";

const DEVICE_LABEL = "native";

/** A failure after the server had accepted the credentials; the code tells support at which stage. */
export class LoginInitializationError extends Error {
  constructor(
    readonly supportCode: string,
    override readonly cause: unknown,
  ) {
    super("login_initialization_failed");
    this.name = "LoginInitializationError";
  }
}

export async function login(identifier: string, password: string): Promise<ChatTarget | null> {
  if (!canSignIn()) return null;
  const credentials = { identifier: identifier.trim(), password: password.trim() };
  if (!credentials.identifier || !credentials.password) {
    setSession({ authError: t("errors.local.credentialsRequired") });
    return null;
  }
  let requestId = newUserMessageID();
  let phase = "request";
  console.info("login_started", { request_id: requestId });
  return signIn(
    async () => {
      const client = getConnectionMetadata();
      const answer = await getCompanionClient().login({ ...credentials, deviceLabel: DEVICE_LABEL, requestId, client });
      phase = "initialization";
      requestId = answer.requestId || requestId;
      return answer;
    },
    () => console.info("login_ready", { request_id: requestId }),
    (failure) => {
      const feedback = loginFailureFeedback(failure, requestId);
      console.warn("login_failed", { request_id: feedback.requestId, support_code: feedback.code, phase });
      return feedback.message;
    },
  );
}

export async function registerWithEmail(email: string, password: string, code: string, inviteCode = "") {
  const request = { email: email.trim(), ...registration(password, code, inviteCode) };
  return register(() => getCompanionClient().registerWithEmail(request));
}

export async function registerWithPhone(phone: string, password: string, code: string, inviteCode = "") {
  const request = { phone: phone.trim(), ...registration(password, code, inviteCode) };
  return register(() => getCompanionClient().registerWithPhone(request));
}

function registration(password: string, code: string, inviteCode: string) {
  return {
    password: password.trim(),
    verificationCode: code.trim(),
    inviteCode: inviteCode.trim(),
    deviceLabel: DEVICE_LABEL,
  };
}

async function register(call: () => Promise<AuthResponse>): Promise<ChatTarget | null> {
  if (!canSignIn()) return null;
  return signIn(
    call,
    () => undefined,
    (failure) => {
      const cause = failure instanceof LoginInitializationError ? failure.cause : failure;
      return companionRPCErrorMessage(cause, "errors.operations.registerFailed");
    },
  );
}

function canSignIn(): boolean {
  const { authPhase, authenticating } = session();
  return authPhase !== "checking_session" && !authenticating;
}

async function signIn(
  call: () => Promise<AuthResponse>,
  onReady: () => void,
  describe: (failure: unknown) => string,
): Promise<ChatTarget | null> {
  const guard = startNewSession();
  setSession({ authenticating: true, authError: "", onboardingError: "" });
  try {
    const answer = await call();
    requireSession(guard);
    const target = await completeAuthResponse(guard, answer);
    onReady();
    return target;
  } catch (failure) {
    if (failure instanceof SessionEnded || !guard.holds()) return null;
    const authError = reportAuthFailure(failure, describe(failure));
    setSession({ authPhase: "logged_out", accessToken: null, authError });
    return null;
  } finally {
    if (guard.holds()) setSession({ authenticating: false });
  }
}

async function completeAuthResponse(guard: SessionGuard, answer: AuthResponse): Promise<ChatTarget> {
  const legacyAccessToken = answer.legacyAccessToken.trim();
  const refreshToken = answer.refreshToken.trim();

  const userId = await stage("APP-AUTH-501", async () => {
    const id = answer.user?.userId.trim();
    if (!id) throw new Error("login_user_profile_missing");
    return id;
  });
  await stage("APP-AUTH-502", async () => {
    const previous = await readLocalUserProfile();
    requireSession(guard);
    // Two users' data never mix: the device is emptied before the first sync of another user.
    if (previous && previous.userId !== userId) await resetCompanionLocalDatabase();
    requireSession(guard);
    await clearChatResumeSnapshot().catch(() => undefined);
  });
  await stage("APP-AUTH-503", async () => {
    requireSession(guard);
    await Promise.all([
      saveRefreshToken(refreshToken),
      legacyAccessToken ? saveLegacyAccessToken(legacyAccessToken) : clearLegacyAccessToken(),
      legacyAccessToken ? saveLegacyDisplayName(answer.legacyDisplayName) : clearLegacyDisplayName(),
      saveNeedsLegacyMigration(answer.needsLegacyMigration),
    ]);
  });
  const profile = await stage("APP-AUTH-504", async () => {
    requireSession(guard);
    return applyAuthenticatedState(guard, {
      accessToken: answer.accessToken.trim(),
      refreshToken,
      accessExpiresAt: Number(answer.accessExpiresAt),
      refreshExpiresAt: Number(answer.refreshExpiresAt),
      legacyAccessToken,
      legacyDisplayName: answer.legacyDisplayName,
      needsLegacyMigration: answer.needsLegacyMigration,
    });
  });

  const onboarded = !requiresOnboarding(profile);
  setSession({
    minorModeLoginPromptPending: onboarded && !profile.minorModePromptPending && !profile.minorModeEnabled,
  });
  if (profile.legacyAccount && !onboarded) {
    if (answer.needsLegacyMigration) return { kind: "legacy_onboarding" };
    setSession({ legacyNoDataNotice: true });
  }
  return homeTarget(profile.minorModeEnabled);
}

async function stage<Result>(supportCode: string, job: () => Promise<Result>): Promise<Result> {
  try {
    return await job();
  } catch (failure) {
    throw failure instanceof SessionEnded ? failure : new LoginInitializationError(supportCode, failure);
  }
}

export interface LoginFailureFeedback {
  code: string;
  /** The id that support can look up. */
  requestId: string;
  message: string;
}

export function loginFailureFeedback(failure: unknown, requestId: string): LoginFailureFeedback {
  const detail = userErrorDetail(failure);
  const code = loginSupportCode(failure, detail?.supportCode, detail?.reason);
  const textKey = `auth.loginErrors.${code}`;
  const feedback = { code, requestId: detail?.requestId || requestId };
  const message = t(exists(textKey) ? textKey : "auth.loginErrors.APP-AUTH-999");
  return { ...feedback, message: t("auth.loginFailureDiagnostic", { ...feedback, message }) };
}

function loginSupportCode(failure: unknown, fromServer: string | undefined, reason: string | undefined): string {
  if (failure instanceof LoginInitializationError) return failure.supportCode;
  if (fromServer) return fromServer;
  if (reason === "auth.invalidCredentials") return "APP-AUTH-101";
  if (reason === "auth.accountUnavailable") return "APP-AUTH-102";
  if (!(failure instanceof ConnectError)) return "APP-AUTH-999";
  if (failure.code === Code.DeadlineExceeded) return "APP-AUTH-402";
  // Without a connection no one sends a code: all there is then is the TypeError of `fetch`.
  if (failure.code === Code.Unavailable || failure.cause instanceof TypeError) return "APP-AUTH-401";
  return "APP-AUTH-999";
}

export function sendRegistrationEmailCode(email: string): Promise<number | null> {
  return sendRegistrationCode(email, "errors.local.emailRequired", "errors.operations.sendEmailCodeFailed", (address) =>
    getCompanionClient().sendRegistrationEmailCode({ email: address }),
  );
}

export function sendRegistrationPhoneCode(phone: string): Promise<number | null> {
  return sendRegistrationCode(phone, "errors.local.phoneRequired", "errors.operations.sendPhoneCodeFailed", (number) =>
    getCompanionClient().sendRegistrationPhoneCode({ phone: number }),
  );
}

async function sendRegistrationCode(
  recipient: string,
  missingKey: string,
  failedKey: string,
  call: (recipient: string) => Promise<{ nextSendAvailableAt: bigint }>,
): Promise<number | null> {
  const { authPhase, sendingRegistrationCode } = session();
  if (authPhase === "checking_session" || sendingRegistrationCode) return null;
  if (!recipient.trim()) {
    setSession({ authError: t(missingKey) });
    return null;
  }
  const answer = await formRequest("sendingRegistrationCode", "authError", failedKey, () => call(recipient.trim()));
  return answer && Number(answer.nextSendAvailableAt);
}

export async function sendPasswordResetCode(identifier: string): Promise<number | null> {
  if (isResettingPassword()) return null;
  const answer = await formRequest(
    "sendingPasswordResetCode",
    "passwordResetError",
    "errors.operations.sendPasswordResetCodeFailed",
    () => getCompanionClient().sendPasswordResetCode({ identifier: identifier.trim() }),
  );
  return answer && Number(answer.nextSendAvailableAt);
}

export async function resetPasswordWithCode(identifier: string, code: string, password: string): Promise<boolean> {
  if (isResettingPassword()) return false;
  const request = { identifier: identifier.trim(), verificationCode: code.trim(), password: password.trim() };
  const answer = await formRequest(
    "resettingPassword",
    "passwordResetError",
    "errors.operations.resetPasswordFailed",
    () => getCompanionClient().resetPasswordWithCode(request),
  );
  return answer !== null;
}

function isResettingPassword(): boolean {
  return session().sendingPasswordResetCode || session().resettingPassword;
}

type FlagOf<State> = { [Key in keyof State]: State[Key] extends boolean ? Key : never }[keyof State];
type TextOf<State> = { [Key in keyof State]: State[Key] extends string ? Key : never }[keyof State];

/** One request of a signed-out form: its busy flag, and the failure beside the fields where the user can mend it. */
async function formRequest<Answer>(
  flag: FlagOf<SessionState>,
  errorField: TextOf<SessionState>,
  failedKey: string,
  call: () => Promise<Answer>,
): Promise<Answer | null> {
  const guard = currentSession();
  setSession({ [flag]: true, [errorField]: "" });
  try {
    return await call();
  } catch (failure) {
    if (!guard.holds()) return null;
    setSession({ [errorField]: reportAuthFailure(failure, companionRPCErrorMessage(failure, failedKey)) });
    return null;
  } finally {
    setSession({ [flag]: false });
  }
}

export const clearAuthError = () => setSession({ authError: "" });
export const clearPasswordResetError = () => setSession({ passwordResetError: "" });

/** Deletes the account for good, then everything of it on this device. The caller shows a failure. */
export async function deleteAccount(password: string): Promise<void> {
  const { accessToken, deletingAccount } = session();
  if (!accessToken) throw new ConnectError(t("errors.server.auth.sessionExpired"), Code.Unauthenticated);
  if (deletingAccount) throw new Error(t("accountDeletion.deleting"));
  const guard = currentSession();
  setSession({ deletingAccount: true });
  try {
    await getCompanionClient({ accessToken }).deleteAccount({ password });
  } catch (failure) {
    if (guard.holds()) setSession({ deletingAccount: false });
    throw failure;
  }
  // The server may have ended the session before it answered; whoever has signed in since keeps what is theirs.
  const { authPhase, authenticating } = session();
  if (!guard.holds() && (authPhase !== "logged_out" || authenticating)) return;
  const drafts = useChatDraftStore.getState();
  drafts.clearAllDrafts();
  const cleanUps = await Promise.allSettled([resetAuthState(), resetCompanionLocalDatabase(), drafts.flush()]);
  if (cleanUps.some(({ status }) => status === "rejected")) {
    showFeedback({ kind: "error", text: t("accountDeletion.localCleanupFailed") });
  }
}
