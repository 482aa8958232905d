import { feedback } from "@/core/feedback/feedback";
import { requireSession, startNewSession, type SessionGuard } from "@/core/sessionGuard";
import { resetClientSettings } from "@/core/settings/clientSettings";
import { clearChatResumeSnapshot } from "@/data/chatResume";
import { recallCounts } from "@/data/keptCounts";
import { recallSettings } from "@/data/keptSettings";
import { hydrateLocalChatsProjection, resetLocalChatsProjectionRuntime } from "@/data/projections/chats";
import { hydrateLocalModelCatalog, resetLocalModelCatalogRuntime } from "@/data/projections/modelCatalog";
import { observeLocalUserProfile, readLocalUserProfile, type LocalUserProfile } from "@/data/projections/userProfile";
import { useNotificationCounts } from "@/data/realtime/notificationCounts";
import { hydrateSocialConversations } from "@/data/social/records";
import { useCompanionSyncProgressStore } from "@/data/sync/progress";
import { syncCompanion } from "@/data/sync/pullSync";
import { loadOnboardingModeProgress } from "../firstSteps/onboardingMode";
import { initialSessionState, session, setSession, type ChatTarget } from "../state";
import { clearSessionKeys } from "./sessionKeys";

export interface SessionTokens {
  accessToken: string;
  refreshToken: string;
  accessExpiresAt: number;
  refreshExpiresAt: number;
  /** "" without an account on the earlier website. */
  legacyAccessToken: string;
  legacyDisplayName: string;
  needsLegacyMigration: boolean;
}

let stopFollowingProfile: (() => void) | null = null;

const tokensOf = ({ legacyAccessToken, ...tokens }: SessionTokens) => ({
  ...tokens,
  legacyAccessToken: legacyAccessToken || null,
});

/**
 * The app already shows the device's data. This marks the session as signed in, so that waiting work can go on, and
 * syncs in the background.
 */
export function goOnline(tokens: SessionTokens): void {
  setSession({ ...tokensOf(tokens), authPhase: "authenticated" });
  stopFollowingProfile ??= observeLocalUserProfile(followProfile);
  // If this pull fails, the live connection brings the changes later.
  syncCompanion(tokens.accessToken).catch(() => undefined);
}

/** Syncs the device, then marks the session as signed in. The rest of a long history is synced in the background. */
export async function applyAuthenticatedState(guard: SessionGuard, tokens: SessionTokens): Promise<LocalUserProfile> {
  await new Promise<void>((resolve, reject) => {
    syncCompanion(tokens.accessToken, resolve).then(resolve, reject);
  });
  requireSession(guard);
  const profile = await readLocalUserProfile();
  requireSession(guard);
  if (!profile) throw new Error("local_user_profile_missing");
  // The state below opens the first screens, which need their lists by then.
  await hydrateProjections();
  const onboardingModeProgress = await loadOnboardingModeProgress(profile.userId).catch(() => null);
  requireSession(guard);
  setSession({
    ...tokensOf(tokens),
    authPhase: "authenticated",
    me: profile,
    userId: profile.userId || null,
    requiresOnboarding: requiresOnboarding(profile),
    onboardingModeProgress,
  });
  stopFollowingProfile ??= observeLocalUserProfile(followProfile);
  return profile;
}

function followProfile(profile: LocalUserProfile | null): void {
  // A database notification that comes late must not bring a profile back after the sign-out.
  if (session().authPhase === "logged_out") return;
  setSession({
    me: profile,
    userId: profile?.userId || null,
    requiresOnboarding: requiresOnboarding(profile),
    minorModeLoginPromptPending: session().minorModeLoginPromptPending && !profile?.minorModeEnabled,
  });
}

export function requiresOnboarding(profile: LocalUserProfile | null): boolean {
  return !profile || profile.appOnboardingCompletedAt <= 0;
}

/** Loads the data of the first screens from the device. Costs nothing once they are loaded. */
export async function hydrateProjections(): Promise<void> {
  await Promise.all([
    hydrateLocalModelCatalog(),
    hydrateLocalChatsProjection(),
    hydrateSocialConversations(),
    recallSettings(),
    recallCounts(),
  ]);
}

export function homeTarget(minorModeEnabled: boolean | undefined): ChatTarget {
  return { kind: minorModeEnabled ? "chat_list" : "phone" };
}

/**
 * Signs out on this device. The local database and the media stay for the same user's next sign-in.
 * The reason is set in the same step, so that no later write can bring it into the next session.
 */
export async function resetAuthState(reason = ""): Promise<void> {
  startNewSession();
  // The next user mustn't see toasts that were meant for this one.
  feedback.clear();
  resetClientSettings();
  useNotificationCounts.getState().reset();
  stopFollowingProfile?.();
  stopFollowingProfile = null;
  resetLocalChatsProjectionRuntime();
  resetLocalModelCatalogRuntime();
  useCompanionSyncProgressStore.setState({ visible: false });
  setSession({ ...initialSessionState, authPhase: "logged_out", authError: reason });
  // Both deletions must begin right away: the next sign-in stores its own keys, which must come after them.
  await Promise.all([clearChatResumeSnapshot().catch(() => undefined), clearSessionKeys()]);
}
