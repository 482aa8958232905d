import { getCompanionClient } from "@/core/rpc/client";
import { isUnauthenticatedError } from "@/core/rpc/failureTexts";
import { currentSession, requireSession, SessionEnded, type SessionGuard } from "@/core/sessionGuard";
import { createSingleFlight } from "@/core/shared/async";
import { clearChatResumeSnapshot, isChatResumeSnapshotAvailable, loadChatResumeSnapshot } from "@/data/chatResume";
import { readLocalUserProfile, type LocalUserProfile } from "@/data/projections/userProfile";
import { clearRetiredSkinStorage } from "@/data/retiredSkins";
import { idleMoment, systemClock } from "@/platform/clock";
import { loadOnboardingModeProgress, type OnboardingModeProgress } from "../firstSteps/onboardingMode";
import { openOnboardingStep } from "../firstSteps/onboardingStep";
import { session, setSession, type ChatTarget } from "../state";
import {
  applyAuthenticatedState,
  goOnline,
  homeTarget,
  hydrateProjections,
  requiresOnboarding,
  resetAuthState,
  type SessionTokens,
} from "./lifecycle";
import {
  loadLegacyAccessToken,
  loadLegacyDisplayName,
  loadNeedsLegacyMigration,
  loadRefreshToken,
  saveRefreshToken,
} from "./sessionKeys";

// Keyed by session: a new sign-in must not join the restore of the session before it.
const enterOnce = createSingleFlight<number>();
const restoreOnce = createSingleFlight<number>();

let begun: { guard: SessionGuard; target: Promise<ChatTarget | null> } | undefined;

/** Starts restoring the session while the app is still loading; `bootstrapAuth` then waits for this same restore. */
export function beginRestore(moment: Promise<unknown>): void {
  begun = { guard: currentSession(), target: moment.then(enter) };
  begun.target.catch(() => undefined);
}

/** Whether a restore has begun whose result `bootstrapAuth` hasn't taken yet. */
export const isRestoreBegun = () => begun?.guard.holds() ?? false;

/**
 * Called when the app starts: restores the stored session or, if there already is one, loads the lists of its first
 * screens.
 */
export function bootstrapAuth(): Promise<ChatTarget | null> {
  const joined = isRestoreBegun() ? begun : undefined;
  begun = undefined;
  return joined?.target ?? enter();
}

async function enter(): Promise<ChatTarget | null> {
  clearRetiredSkinStorage().catch((failure) => console.warn("[skin-cache-cleanup]", failure));
  const { authPhase } = session();
  if (authPhase === "checking_session") return enterApp();
  if (authPhase === "authenticated" || authPhase === "offline_with_ticket") {
    const guard = currentSession();
    await hydrateProjections().catch(() => {
      if (guard.holds()) setSession({ authPhase: "restore_failed", accessToken: null });
    });
  }
  return null;
}

/** Renews the session in the background, unless the last restore failed: then the user waits for this one. */
export async function refreshAuthSession(): Promise<ChatTarget | null> {
  const { authPhase } = session();
  if (authPhase === "restore_failed") return enterApp();
  if (authPhase !== "logged_out" && authPhase !== "checking_session") await restoreSession(currentSession());
  return null;
}

/**
 * Settles once the app has opened with the device's data, or can't. A restore waits for that, because it does less for
 * an open app.
 */
let opening: Promise<unknown> = Promise.resolve();

/** Opens the app with the device's data if possible, so that most users don't wait for the server. */
function enterApp(): Promise<ChatTarget | null> {
  const guard = currentSession();
  return enterOnce(guard.generation, async () => {
    setSession({ authPhase: "checking_session", authError: "" });
    const opened = openMeanwhile(guard).catch(() => null);
    opening = opened;
    const restoring = idleMoment().then(() => restoreSession(guard));
    const restored = (await opened) ?? (await restoring);
    return restored && guard.holds() ? findPlace(guard, restored) : null;
  });
}

interface RestoredSession {
  /** Null when the server can't be reached and the device has no profile. */
  profile: LocalUserProfile | null;
  stored: StoredSession;
}

/** Resolves to null when no session could be restored. */
function restoreSession(guard: SessionGuard): Promise<RestoredSession | null> {
  return restoreOnce(guard.generation, async () => {
    try {
      return await restore(guard);
    } catch (failure) {
      if (!(failure instanceof SessionEnded) && guard.holds()) {
        console.warn("[OstrelStartup] session-restore-failed", failure);
        setSession({ authPhase: "restore_failed", accessToken: null });
      }
      return null;
    }
  });
}

/** Opens the app offline with the device's data, while the restore goes on in the background. */
async function openMeanwhile(guard: SessionGuard): Promise<RestoredSession | null> {
  const stored = await readStoredSession();
  const device = stored.refreshToken ? await readDevice() : null;
  if (!device?.profile) return null;
  const { profile, onboardingModeProgress } = device;
  const progress = { ...stored, requiresOnboarding: requiresOnboarding(profile), onboardingModeProgress };
  // Onboarding needs the server.
  if (openOnboardingStep(progress, profile)) return null;
  const isAwaited = () => guard.holds() && session().authPhase === "checking_session";
  return { profile: goOffline({ ...guard, holds: isAwaited }, stored.refreshToken, device), stored };
}

interface StoredSession {
  refreshToken: string;
  legacyAccessToken: string;
  legacyDisplayName: string;
  needsLegacyMigration: boolean;
}

type NewTokens = Pick<SessionTokens, "accessToken" | "refreshToken" | "accessExpiresAt" | "refreshExpiresAt">;

async function renewTokens(guard: SessionGuard, refreshToken: string): Promise<NewTokens> {
  const answer = await getCompanionClient().refreshSession({ refreshToken });
  requireSession(guard);
  const tokens = {
    refreshToken: answer.refreshToken.trim(),
    accessToken: answer.accessToken.trim(),
    accessExpiresAt: Number(answer.accessExpiresAt),
    refreshExpiresAt: Number(answer.refreshExpiresAt),
  };
  // Stored at once, because the server no longer accepts the previous refresh token.
  setSession({ refreshToken: tokens.refreshToken });
  await saveRefreshToken(tokens.refreshToken);
  requireSession(guard);
  return tokens;
}

async function restore(guard: SessionGuard): Promise<RestoredSession | null> {
  const stored = await readStoredSession();
  requireSession(guard);
  if (!stored.refreshToken) {
    setSession({ authPhase: "logged_out", authError: "" });
    return null;
  }
  try {
    const tokens = await renewTokens(guard, stored.refreshToken);
    await opening;
    requireSession(guard);
    const { authPhase, me } = session();
    if (authPhase === "authenticated") {
      // The app is already running, and only needs the new tokens.
      setSession(tokens);
      return { profile: me, stored };
    }
    if (me && !openOnboardingStep(session(), me)) {
      goOnline({ ...stored, ...tokens });
      return { profile: me, stored };
    }
    const profile = await applyAuthenticatedState(guard, { ...stored, ...tokens });
    if (profile.legacyAccount && requiresOnboarding(profile) && !stored.needsLegacyMigration) {
      setSession({ legacyNoDataNotice: true });
    }
    return { profile, stored };
  } catch (failure) {
    requireSession(guard);
    if (isUnauthenticatedError(failure)) {
      await resetAuthState();
      return null;
    }
    const { authPhase, accessExpiresAt, me } = session();
    const isStillGood = authPhase === "authenticated" && (accessExpiresAt ?? 0) > systemClock.now();
    if (isStillGood) return { profile: me, stored };
    console.info("[OstrelStartup] session-offline", failure);
    return { profile: goOffline(guard, stored.refreshToken, await readDevice()), stored };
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

interface DeviceState {
  profile: LocalUserProfile | null;
  onboardingModeProgress: OnboardingModeProgress | null;
}

/** Reads the device's data about its user, and loads the lists of the first screens at the same time. */
async function readDevice(): Promise<DeviceState> {
  const [profile] = await Promise.all([readLocalUserProfile(), hydrateProjections()]);
  const onboardingModeProgress = profile && (await loadOnboardingModeProgress(profile.userId).catch(() => null));
  return { profile, onboardingModeProgress };
}

/** No server, but a stored sign-in: the app goes on with what the device has. */
function goOffline(guard: SessionGuard, refreshToken: string, device: DeviceState): LocalUserProfile | null {
  const { profile, onboardingModeProgress } = device;
  requireSession(guard);
  setSession({
    authPhase: "offline_with_ticket",
    authenticating: false,
    sendingRegistrationCode: false,
    accessToken: null,
    accessExpiresAt: null,
    // A renewal may have stored a newer token meanwhile.
    refreshToken: session().refreshToken ?? refreshToken,
    me: profile,
    userId: profile?.userId || null,
    requiresOnboarding: requiresOnboarding(profile),
    onboardingModeProgress,
  });
  return profile;
}

async function findPlace(guard: SessionGuard, { profile, stored }: RestoredSession): Promise<ChatTarget | null> {
  const migrates = profile?.legacyAccount && requiresOnboarding(profile) && stored.needsLegacyMigration;
  if (migrates) return { kind: "legacy_onboarding" };
  const resumed = await applyChatResumeSnapshot(guard, profile);
  return guard.holds() ? (resumed ?? homeTarget(profile?.minorModeEnabled)) : null;
}

/** Back to where the user left off, when that still exists. */
async function applyChatResumeSnapshot(
  guard: SessionGuard,
  profile: LocalUserProfile | null,
): Promise<ChatTarget | null> {
  try {
    const entry = await loadChatResumeSnapshot(profile?.userId);
    if (!entry) return null;
    const available = await isChatResumeSnapshotAvailable(entry, profile?.minorModeEnabled ?? false);
    if (!guard.holds()) return null;
    if (!available) {
      await clearChatResumeSnapshot();
      return null;
    }
    const { target } = entry;
    setSession({
      userId: profile?.userId ?? entry.userId,
      activeBeingId: target.kind === "phone" ? null : target.beingId,
      activeChatId: target.kind === "private" ? target.chatId : null,
    });
    return { kind: target.kind === "home" ? "chat_list" : target.kind };
  } catch {
    return null;
  }
}
