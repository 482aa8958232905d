import type { LocalUserProfile } from "@/data/projections/userProfile";
import { selectSessionEntry } from "./sessionEntry";

type State = Parameters<typeof selectSessionEntry>[0];

const user = (values: Partial<LocalUserProfile> = {}) => ({ userId: "1", ...values }) as LocalUserProfile;
const online: State = {
  authPhase: "authenticated",
  me: user(),
  userId: "1",
  requiresOnboarding: false,
  needsLegacyMigration: false,
  onboardingModeProgress: null,
};
const pendingMode = { status: "pending", beingId: "2" } as const;
const asked = { minorModePromptPending: true };

test.each<[string, Partial<State>, object]>([
  ["the profile is another user's", { userId: "2" }, { kind: "unavailable", reason: "local" }],
  ["offline", { authPhase: "offline_with_ticket" }, { kind: "offline" }],
  [
    "offline in the middle of onboarding",
    { authPhase: "offline_with_ticket", requiresOnboarding: true },
    { kind: "unavailable", reason: "network" },
  ],
  ["an account to migrate", { requiresOnboarding: true, needsLegacyMigration: true }, { onboarding: "legacy" }],
  ["the mode is open", { onboardingModeProgress: pendingMode }, { onboarding: "mode" }],
  [
    "no mode to choose in minor mode",
    { onboardingModeProgress: pendingMode, me: user({ minorModeEnabled: true, ...asked }) },
    { onboarding: null },
  ],
  ["the minor-mode question", { me: user(asked) }, { onboarding: "minor" }],
  ["earlier accounts are never asked", { me: user({ ...asked, legacyAccount: true }) }, { onboarding: null }],
])("%s", (_name, change, entry) => {
  expect(selectSessionEntry({ ...online, ...change })).toMatchObject(entry);
});
