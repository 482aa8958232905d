import { create } from "zustand";
import type { LocalUserProfile } from "@/data/projections/userProfile";
import type { OnboardingModeProgress } from "./firstSteps/onboardingMode";

type AuthPhase =
  | "checking_session"
  | "logged_out"
  | "authenticated"
  /** A stored sign-in, but no server: the app works from the local database. */
  | "offline_with_ticket"
  | "restore_failed";

/** Where an action sends the user next. The being and chat to show are `activeBeingId` and `activeChatId`. */
export interface ChatTarget {
  kind: "phone" | "chat_list" | "private" | "legacy_onboarding";
}

/** The state of the user's running actions, with which each session begins. */
export const idleActions = {
  authenticating: false,
  sendingRegistrationCode: false,
  /** Shown on the sign-in screen; also why a session ended. */
  authError: "",
  sendingPasswordResetCode: false,
  resettingPassword: false,
  onboardingSubmitting: false,
  beingSaving: false,
  customPromptSaving: false,
  timeZoneSaving: false,
  personalizationSaving: false,
  proactiveMessagesSaving: false,
  historicalMessageEditingSaving: false,
  chatBubbleSkinSaving: false,
  minorModeSubmitting: false,
};
type ActionState = typeof idleActions;

export interface SessionState extends ActionState {
  authPhase: AuthPhase;
  me: LocalUserProfile | null;
  userId: string | null;
  accessToken: string | null;
  refreshToken: string | null;
  accessExpiresAt: number | null;
  refreshExpiresAt: number | null;

  /** Access to the user's account on the earlier website, for migration and imports. */
  legacyAccessToken: string | null;
  legacyDisplayName: string;
  needsLegacyMigration: boolean;
  /** The account comes from the earlier website but has nothing to migrate. */
  legacyNoDataNotice: boolean;

  requiresOnboarding: boolean;
  onboardingModeProgress: OnboardingModeProgress | null;
  minorModeLoginPromptPending: boolean;

  activeBeingId: string | null;
  activeChatId: string | null;
  creatingChat: boolean;
  creatingChatRequestId: string | null;
  clearing: boolean;
  deletingAccount: boolean;
}

export const initialSessionState: SessionState = {
  ...idleActions,
  authPhase: "checking_session",
  me: null,
  userId: null,
  accessToken: null,
  refreshToken: null,
  accessExpiresAt: null,
  refreshExpiresAt: null,
  legacyAccessToken: null,
  legacyDisplayName: "",
  needsLegacyMigration: false,
  legacyNoDataNotice: false,
  requiresOnboarding: false,
  onboardingModeProgress: null,
  minorModeLoginPromptPending: false,
  activeBeingId: null,
  activeChatId: null,
  creatingChat: false,
  creatingChatRequestId: null,
  clearing: false,
  deletingAccount: false,
};

/**
 * The state without the actions, for the actions themselves and for modules that only read it. `useAppStore` has both.
 */
export const sessionStore = create<SessionState>()(() => initialSessionState);

export const session = sessionStore.getState;
/** The access token as `data/` expects it: empty while there is no connection to the server. */
export const accessToken = () => session().accessToken ?? "";
export const useAccessToken = () => sessionStore((state) => state.accessToken ?? "");
export const setSession = (change: Partial<SessionState>) => sessionStore.setState(change);
