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
import { answerOrMeanwhile } from "./patience";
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

/** The user leaves at once, also on a dead connection; the server hears of it at the same time, if it can. */
export async function logout(): Promise<null> {
  const refreshToken = session().refreshToken?.trim();
  const timeoutMs = LOGOUT_DEADLINE_MS;
  const told = refreshToken && getCompanionClient().logout({ refreshToken }, { timeoutMs });
  await Promise.allSettled([told, resetAuthState()]);
  return null;
}

export async function handleSessionReplaced(): Promise<void> {
  await resetAuthState(t("errors.local.sessionReplaced"));
}

/** Whether the user looks at the brand until the session is there. */
type Wait = { isOver: boolean };

function restoreSession(interactive: boolean): Promise<ChatTarget | null> {
  const guard = currentSession();
  const wait: Wait = { isOver: !interactive };
  const restored = restoreOnce(guard.generation, async () => {
    try {
      const target = await restore(guard, wait);
      return guard.holds() ? target : null;
    } catch (failure) {
      if (!(failure instanceof SessionEnded) && guard.holds()) {
        console.warn("[OstrelStartup] session-restore-failed", failure);
        setSession({ authPhase: "restore_failed", accessToken: null });
      }
      return null;
    }
  });
  return interactive ? answerOrMeanwhile(restored, () => openMeanwhile(guard, wait)) : restored;
}

/** Opens the app with what the device has, as without a server, while the restore goes on behind it. */
async function openMeanwhile(guard: SessionGuard, wait: Wait): Promise<ChatTarget | null | undefined> {
  const stored = await readStoredSession();
  // Onboarding needs the server.
  if (!stored.refreshToken || requiresOnboarding(await readLocalUserProfile())) return undefined;
  const isAwaited = () => guard.holds() && session().authPhase === "checking_session";
  const profile = await goOffline({ ...guard, holds: isAwaited }, stored.refreshToken);
  wait.isOver = true;
  return targetOffline(guard, profile, stored);
}

interface StoredSession {
  refreshToken: string;
  legacyAccessToken: string;
  legacyDisplayName: string;
  needsLegacyMigration: boolean;
}

async function restore(guard: SessionGuard, wait: Wait): Promise<ChatTarget | null> {
  if (!wait.isOver) setSession({ authPhase: "checking_session", authError: "" });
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
    return await targetOnline(guard, profile, stored, wait);
  } catch (failure) {
    requireSession(guard);
    if (isUnauthenticatedError(failure)) {
      await resetAuthState();
      return null;
    }
    console.info("[OstrelStartup] session-offline", failure);
    const profile = await goOffline(guard, refreshToken);
    return wait.isOver ? null : await targetOffline(guard, profile, stored);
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
  wait: Wait,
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
  if (wait.isOver) return null;
  const resumed = onboardingOpen ? null : await applyChatResumeSnapshot(guard, profile);
  return resumed ?? homeTarget(profile.minorModeEnabled);
}

/** No server, but a stored sign-in: the app goes on with what the device has. */
async function goOffline(guard: SessionGuard, refreshToken: string): Promise<LocalUserProfile | null> {
  const profile = await readLocalUserProfile();
  const onboardingModeProgress = profile && (await loadOnboardingModeProgress(profile.userId).catch(() => null));
  requireSession(guard);
  await hydrateProjections();
  requireSession(guard);
  setSession({
    authPhase: "offline_with_ticket",
    authenticating: false,
    sendingRegistrationCode: false,
    accessToken: null,
    accessExpiresAt: null,
    // A renewal on its way may have brought a newer one.
    refreshToken: session().refreshToken ?? refreshToken,
    me: profile,
    userId: profile?.userId || null,
    requiresOnboarding: requiresOnboarding(profile),
    onboardingModeProgress,
  });
  return profile;
}

async function targetOffline(
  guard: SessionGuard,
  profile: LocalUserProfile | null,
  stored: StoredSession,
): Promise<ChatTarget> {
  const migrates = profile?.legacyAccount && requiresOnboarding(profile) && stored.needsLegacyMigration;
  if (migrates) return { kind: "legacy_onboarding" };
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
