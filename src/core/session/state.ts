import { create } from "zustand";
import type { LocalUserProfile } from "@/data/projections/userProfile";
import type { OnboardingModeProgress } from "../storage/onboardingMode";

export type AuthPhase =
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

export interface SessionState {
  authPhase: AuthPhase;
  authenticating: boolean;
  sendingRegistrationCode: boolean;
  sendingPasswordResetCode: boolean;
  resettingPassword: boolean;
  passwordResetError: string;
  /** Shown on the sign-in screen; also why a session ended. */
  authError: string;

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
  onboardingSubmitting: boolean;
  onboardingError: string;
  onboardingModeProgress: OnboardingModeProgress | null;

  beingSaving: boolean;
  beingError: string;
  customPromptSaving: boolean;
  customPromptError: string;
  timeZoneSaving: boolean;
  timeZoneError: string;
  personalizationSaving: boolean;
  personalizationError: string;
  proactiveMessagesSaving: boolean;
  proactiveMessagesError: string;
  historicalMessageEditingSaving: boolean;
  historicalMessageEditingError: string;
  chatBubbleSkinSaving: boolean;
  chatBubbleSkinError: string;
  minorModeSubmitting: boolean;
  minorModeError: string;
  minorModeLoginPromptPending: boolean;

  activeBeingId: string | null;
  activeChatId: string | null;
  creatingChat: boolean;
  creatingChatRequestId: string | null;
  clearing: boolean;
  deletingAccount: boolean;
}

/** The flags and texts of saves, which a new session starts without. */
export const idleSaves = {
  onboardingSubmitting: false,
  onboardingError: "",
  beingSaving: false,
  beingError: "",
  customPromptSaving: false,
  customPromptError: "",
  timeZoneSaving: false,
  timeZoneError: "",
  personalizationSaving: false,
  personalizationError: "",
  proactiveMessagesSaving: false,
  proactiveMessagesError: "",
  historicalMessageEditingSaving: false,
  historicalMessageEditingError: "",
  chatBubbleSkinSaving: false,
  chatBubbleSkinError: "",
  minorModeSubmitting: false,
  minorModeError: "",
} satisfies Partial<SessionState>;

export const initialSessionState: SessionState = {
  ...idleSaves,
  authPhase: "checking_session",
  authenticating: false,
  sendingRegistrationCode: false,
  sendingPasswordResetCode: false,
  resettingPassword: false,
  passwordResetError: "",
  authError: "",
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

/** The state alone, for the actions; everyone else uses `useAppStore`, which has the actions beside it. */
export const sessionStore = create<SessionState>()(() => initialSessionState);

export const session = sessionStore.getState;
export const setSession = (change: Partial<SessionState>) => sessionStore.setState(change);
