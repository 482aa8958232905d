/*
 * Puts the session actions into the same store as the session state, so that a component can
 * select both through one hook. The actions come from their own modules and enter the store once,
 * when this module is loaded. Later changes through `setSession` are merged into what is there, so
 * they leave the actions in place.
 */
import type { StoreApi, UseBoundStore } from "zustand";
import * as beings from "./beings";
import { createChat } from "./createChat";
import * as minorMode from "./minorMode";
import * as onboarding from "./onboarding";
import * as preferences from "./preferences";
import { bootstrapAuth, handleSessionReplaced, logout, refreshAuthSession } from "./restore";
import * as signIn from "./signIn";
import { sessionStore, type SessionState } from "./state";

/**
 * The two spreads take in every runtime export of `preferences` and `minorMode`: a new export
 * there becomes an action, and one named like a state field would overwrite that field.
 */
const actions = {
  bootstrapAuth,
  refreshAuthSession,
  logout,
  handleSessionReplaced,
  login: signIn.login,
  sendRegistrationEmailCode: signIn.sendRegistrationEmailCode,
  sendRegistrationPhoneCode: signIn.sendRegistrationPhoneCode,
  registerWithEmail: signIn.registerWithEmail,
  registerWithPhone: signIn.registerWithPhone,
  sendPasswordResetCode: signIn.sendPasswordResetCode,
  resetPasswordWithCode: signIn.resetPasswordWithCode,
  deleteAccount: signIn.deleteAccount,
  clearAuthError: signIn.clearAuthError,
  clearPasswordResetError: signIn.clearPasswordResetError,
  completeNewUserOnboarding: onboarding.completeNewUserOnboarding,
  completeOnboardingModeSelection: onboarding.completeOnboardingModeSelection,
  completeLegacyOnboarding: onboarding.completeLegacyOnboarding,
  markLegacyMigrationNoData: onboarding.markLegacyMigrationNoData,
  ...preferences,
  ...minorMode,
  createBeing: beings.createBeing,
  updateBeing: beings.updateBeing,
  deleteBeing: beings.deleteBeing,
  deleteActiveBeing: beings.deleteActiveBeing,
  selectChat: beings.selectChat,
  startNewChat: beings.startNewChat,
  backToChatList: beings.backToChatList,
  updateChatMemoryLevel: beings.updateChatMemoryLevel,
  createChat,
};

export type AppStore = SessionState & typeof actions;

// The cast is needed because `SessionState` doesn't declare the actions.
sessionStore.setState(actions as Partial<SessionState>);

/** The app's one session store: who is signed in, which being and chat are open, and every action on them. */
export const useAppStore = sessionStore as unknown as UseBoundStore<StoreApi<AppStore>>;
