import type { LocalUserProfile } from "@/data/projections/userProfile";
import { openOnboardingStep, type OnboardingStep } from "@/session/firstSteps/onboardingStep";
import type { SessionState } from "@/session/state";

/** The session as the root and the shell see it: may the user enter, and which onboarding step is still open? */
type SessionEntry =
  | { kind: "checking" }
  | { kind: "login" }
  | { kind: "unavailable"; reason: "local" | "network" }
  | { kind: "offline"; user: LocalUserProfile }
  | { kind: "online"; user: LocalUserProfile; onboarding: OnboardingStep | null };

type Source = Pick<
  SessionState,
  "authPhase" | "me" | "userId" | "requiresOnboarding" | "needsLegacyMigration" | "onboardingModeProgress"
>;

export function selectSessionEntry(state: Source): SessionEntry {
  const { authPhase, me, userId } = state;
  if (authPhase === "checking_session") return { kind: "checking" };
  if (authPhase === "logged_out") return { kind: "login" };
  if (authPhase === "restore_failed") return { kind: "unavailable", reason: "local" };
  const offline = authPhase === "offline_with_ticket";
  if (!me || !userId || me.userId !== userId) return { kind: "unavailable", reason: offline ? "network" : "local" };
  const onboarding = openOnboardingStep(state, me);
  if (!offline) return { kind: "online", user: me, onboarding };
  // Onboarding needs the server.
  return onboarding ? { kind: "unavailable", reason: "network" } : { kind: "offline", user: me };
}
