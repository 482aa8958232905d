import type { StoreApi, UseBoundStore } from "zustand";
import * as minorMode from "./account/minorMode";
import * as preferences from "./account/preferences";
import * as beings from "./beings/beings";
import { createChat } from "./beings/createChat";
import * as onboarding from "./firstSteps/onboarding";
import { bootstrapAuth, refreshAuthSession } from "./signIn/restore";
import "./signIn/renewal";
import * as signIn from "./signIn/signIn";
import * as signOut from "./signIn/signOut";
import * as verification from "./signIn/verification";
import { sessionStore, type SessionState } from "./state";

// The modules that are spread here export nothing but actions.
const actions = {
  bootstrapAuth,
  refreshAuthSession,
  ...signIn,
  ...signOut,
  ...verification,
  ...onboarding,
  ...preferences,
  ...minorMode,
  ...beings,
  createChat,
};

type AppStore = SessionState & typeof actions;

sessionStore.setState(actions as Partial<SessionState>);

/** The app's one session store: who is signed in, which being and chat are open, and every action on them. */
export const useAppStore = sessionStore as unknown as UseBoundStore<StoreApi<AppStore>>;
