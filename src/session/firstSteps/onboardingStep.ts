import type { LocalUserProfile } from "@/data/projections/userProfile";
import type { SessionState } from "../state";

export type OnboardingStep = "legacy" | "profile" | "mode" | "minor";

type Progress = Pick<SessionState, "requiresOnboarding" | "needsLegacyMigration" | "onboardingModeProgress">;

/** The onboarding step that a signed-in user still has to complete before the app opens. */
export function openOnboardingStep(progress: Progress, me: LocalUserProfile): OnboardingStep | null {
  if (progress.requiresOnboarding) return progress.needsLegacyMigration ? "legacy" : "profile";
  if (progress.onboardingModeProgress?.status === "pending" && !me.minorModeEnabled) return "mode";
  return isMinorModePromptDue(me) ? "minor" : null;
}

export function isMinorModePromptDue(me: LocalUserProfile | null): boolean {
  if (!me?.minorModePromptPending) return false;
  return !me.minorModeEnabled && !me.minorModePromptBackfilled && !me.legacyAccount;
}
