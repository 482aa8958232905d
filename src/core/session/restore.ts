import { readLocalUserProfile, type LocalUserProfile } from "@/data/projections/userProfile";
import { keyValue } from "@/platform/keyValue";
import { t } from "../i18n";
import { getCompanionClient } from "../rpc/client";
import { createSingleFlight } from "../shared/async";
import { loadOnboardingModeProgress } from "../storage/onboardingMode";
import { isUnauthenticatedError } from "./authFailure";
import { currentSession, type SessionGuard } from "./guard";
import {
  applyAuthenticatedState,
  applyChatResumeSnapshot,
  homeTarget,
  hydrateProjections,
  requireSession,
  requiresOnboarding,
  resetAuthState,
  SessionEnded,
} from "./lifecycle";
import {
  loadLegacyAccessToken,
  loadLegacyDisplayName,
  loadNeedsLegacyMigration,
  loadRefreshToken,
  saveRefreshToken,
} from "./sessionKeys";
import { session, setSession, type ChatTarget } from "./state";

const LOGOUT_DEADLINE_MS = 5_000;
const RETIRED_SKIN_KEYS = ["skin-workspace:", "skin-compiled:", "skin-exports:"];

// Keyed by session: a new sign-in must not join the restore of the session before it.
const restoreOnce = createSingleFlight<number>();

/** The start-up entry: restores the stored session, or readies the lists of the one that is there. */
export async function bootstrapAuth(): Promise<ChatTarget | null> {
  await clearRetiredSkinStorage().catch((failure) => console.warn("[skin-cache-cleanup]", failure));
  const { authPhase } = session();
  if (authPhase === "checking_session") return restoreSession(true);
  if (authPhase === "authenticated" || authPhase === "offline_with_ticket") {
    const guard = currentSession();
    await hydrateProjections().catch(() => {
      if (guard.holds()) setSession({ authPhase: "restore_failed", accessToken: null });
    });
  }
  return null;
}

/** Renews the session. Silent, unless the last restore failed and the user waits for this one. */
export async function refreshAuthSession(): Promise<ChatTarget | null> {
  const { authPhase } = session();
  if (authPhase === "logged_out" || authPhase === "checking_session") return null;
  return restoreSession(authPhase === "restore_failed");
}

export async function logout(): Promise<null> {
  const guard = currentSession();
  const refreshToken = session().refreshToken?.trim();
  if (refreshToken) {
    // The user has pressed "log out" and must not stay because the connection is dead.
    await getCompanionClient()
      .logout({ refreshToken }, { timeoutMs: LOGOUT_DEADLINE_MS })
      .catch(() => undefined);
  }
  // Whoever has signed in meanwhile stays.
  if (guard.holds()) await resetAuthState();
  return null;
}

export async function handleSessionReplaced(): Promise<void> {
  await resetAuthState(t("errors.local.sessionReplaced"));
}

function restoreSession(interactive: boolean): Promise<ChatTarget | null> {
  const guard = currentSession();
  return restoreOnce(guard.generation, async () => {
    try {
      const target = await restore(guard, interactive);
      requireSession(guard);
      const { authPhase } = session();
      if (authPhase === "authenticated" || authPhase === "offline_with_ticket") await hydrateProjections();
      return guard.holds() ? target : null;
    } catch (failure) {
      if (!(failure instanceof SessionEnded) && guard.holds()) {
        console.warn("[OstrelStartup] session-restore-failed", failure);
        setSession({ authPhase: "restore_failed", accessToken: null });
      }
      return null;
    }
  });
}

interface StoredSession {
  refreshToken: string;
  legacyAccessToken: string;
  legacyDisplayName: string;
  needsLegacyMigration: boolean;
}

async function restore(guard: SessionGuard, interactive: boolean): Promise<ChatTarget | null> {
  if (interactive) setSession({ authPhase: "checking_session", authError: "" });
  const stored = await readStoredSession();
  requireSession(guard);
  if (!stored.refreshToken) {
    setSession({ authPhase: "logged_out", authError: "" });
    return null;
  }
  let { refreshToken } = stored;
  try {
    const answer = await getCompanionClient().refreshSession({ refreshToken });
    requireSession(guard);
    refreshToken = answer.refreshToken.trim();
    setSession({ refreshToken });
    await saveRefreshToken(refreshToken);
    requireSession(guard);
    const profile = await applyAuthenticatedState(guard, {
      ...stored,
      refreshToken,
      accessToken: answer.accessToken.trim(),
      accessExpiresAt: Number(answer.accessExpiresAt),
      refreshExpiresAt: Number(answer.refreshExpiresAt),
    });
    return await targetOnline(guard, profile, stored, interactive);
  } catch (failure) {
    requireSession(guard);
    if (isUnauthenticatedError(failure)) {
      await resetAuthState();
      return null;
    }
    console.info("[OstrelStartup] session-offline", failure);
    return continueOffline(guard, refreshToken, stored, interactive);
  }
}

async function readStoredSession(): Promise<StoredSession> {
  const known = session();
  const [legacyAccessToken, needsMigration, refreshToken, legacyDisplayName] = await Promise.all([
    known.legacyAccessToken ?? loadLegacyAccessToken(),
    loadNeedsLegacyMigration(),
    known.refreshToken ?? loadRefreshToken(),
    known.legacyDisplayName || loadLegacyDisplayName(),
  ]);
  const legacyToken = legacyAccessToken.trim();
  return {
    refreshToken: refreshToken.trim(),
    legacyAccessToken: legacyToken,
    legacyDisplayName: legacyDisplayName.trim(),
    needsLegacyMigration: needsMigration === null ? legacyToken !== "" : needsMigration === "1",
  };
}

async function targetOnline(
  guard: SessionGuard,
  profile: LocalUserProfile,
  stored: StoredSession,
  interactive: boolean,
): Promise<ChatTarget | null> {
  const onboardingOpen = requiresOnboarding(profile);
  if (profile.legacyAccount && onboardingOpen) {
    if (stored.needsLegacyMigration) {
      if (stored.legacyAccessToken) return { kind: "legacy_onboarding" };
      await resetAuthState(t("errors.local.legacySignInAgain"));
      return null;
    }
    setSession({ legacyNoDataNotice: true });
  }
  if (!interactive) return null;
  const resumed = onboardingOpen ? null : await applyChatResumeSnapshot(guard, profile);
  return resumed ?? homeTarget(profile.minorModeEnabled);
}

/** No server, but a stored sign-in: the app goes on with what the device has. */
async function continueOffline(
  guard: SessionGuard,
  refreshToken: string,
  stored: StoredSession,
  interactive: boolean,
): Promise<ChatTarget | null> {
  const profile = await readLocalUserProfile();
  const onboardingModeProgress = profile && (await loadOnboardingModeProgress(profile.userId).catch(() => null));
  requireSession(guard);
  const onboardingOpen = requiresOnboarding(profile);
  setSession({
    authPhase: "offline_with_ticket",
    authenticating: false,
    sendingRegistrationCode: false,
    accessToken: null,
    accessExpiresAt: null,
    refreshToken,
    me: profile,
    userId: profile?.userId || null,
    requiresOnboarding: onboardingOpen,
    onboardingModeProgress,
  });
  if (!interactive) return null;
  if (profile?.legacyAccount && onboardingOpen && stored.needsLegacyMigration) return { kind: "legacy_onboarding" };
  return (await applyChatResumeSnapshot(guard, profile)) ?? homeTarget(profile?.minorModeEnabled);
}

let retiredSkinStorageCleared: Promise<void> | null = null;

/** Removes what earlier versions of the skin workspace kept; once per process, again after a failure. */
export function clearRetiredSkinStorage(): Promise<void> {
  retiredSkinStorageCleared ??= removeRetiredSkinKeys().catch((failure) => {
    retiredSkinStorageCleared = null;
    throw failure;
  });
  return retiredSkinStorageCleared;
}

async function removeRetiredSkinKeys(): Promise<void> {
  const keys = await keyValue.keys();
  const retired = keys.filter((key) => RETIRED_SKIN_KEYS.some((prefix) => key.startsWith(prefix)));
  await Promise.all(retired.map((key) => keyValue.remove(key)));
}
