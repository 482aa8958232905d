import { t } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage, isUnanswered } from "@/core/rpc/failureTexts";
import type { AuthResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import { makeOnce } from "@/core/rpc/once";
import { newUserMessageID } from "@/core/rpc/protocolErrors";
import { requireSession, SessionEnded, type SessionGuard, startNewSession } from "@/core/sessionGuard";
import { getConnectionMetadata } from "@/core/settings/clientIdentity";
import { resetClientSettings } from "@/core/settings/clientSettings";
import { clearChatResumeSnapshot } from "@/data/chatResume";
import { readLocalUserProfile } from "@/data/projections/userProfile";
import { resetCompanionLocalDatabase } from "@/data/sync/localReset";
import { clearFailure } from "../server/saving";
import { idleActions, session, setSession, type ChatTarget } from "../state";
import { reportAuthFailure } from "./authFailure";
import { applyAuthenticatedState, homeTarget, requiresOnboarding } from "./lifecycle";
import { LoginInitializationError, loginFailureFeedback } from "./loginFailure";
import {
  clearLegacyAccessToken,
  clearLegacyDisplayName,
  saveLegacyAccessToken,
  saveLegacyDisplayName,
  saveNeedsLegacyMigration,
  saveRefreshToken,
} from "./sessionKeys";

const DEVICE_LABEL = "native";

const askToSignIn = (credentials: { identifier: string; password: string }, requestId: string) =>
  getCompanionClient().login({
    ...credentials,
    deviceLabel: DEVICE_LABEL,
    requestId,
    client: getConnectionMetadata(),
  });

/**
 * Signs in to find out whether a registration or a new password has reached the server, in case the answer got lost.
 * Undefined if the server refuses.
 */
export const tryToSignIn = (identifier: string, password: string): Promise<AuthResponse | undefined> =>
  askToSignIn({ identifier, password }, newUserMessageID()).catch((failure: unknown) => {
    if (isUnanswered(failure)) throw failure;
    return undefined;
  });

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
      const answer = await askToSignIn(credentials, requestId);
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
  return register(request.email, request.password, () => getCompanionClient().registerWithEmail(request));
}

export async function registerWithPhone(phone: string, password: string, code: string, inviteCode = "") {
  const request = { phone: phone.trim(), ...registration(password, code, inviteCode) };
  return register(request.phone, request.password, () => getCompanionClient().registerWithPhone(request));
}

function registration(password: string, code: string, inviteCode: string) {
  return {
    password: password.trim(),
    verificationCode: code.trim(),
    inviteCode: inviteCode.trim(),
    deviceLabel: DEVICE_LABEL,
  };
}

async function register(
  identifier: string,
  password: string,
  send: () => Promise<AuthResponse>,
): Promise<ChatTarget | null> {
  if (!canSignIn()) return null;
  return signIn(
    () =>
      makeOnce({
        content: ["account", identifier, password],
        send,
        find: () => tryToSignIn(identifier, password),
      }),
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
  resetClientSettings();
  clearFailure();
  setSession({ ...idleActions, authenticating: true });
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
  const legacyDisplayName = answer.legacyDisplayName.trim();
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
      legacyAccessToken ? saveLegacyDisplayName(legacyDisplayName) : clearLegacyDisplayName(),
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
      legacyDisplayName,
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
