import type { StoreApi, UseBoundStore } from "zustand";
import * as beings from "./beings";
import { createChat } from "./createChat";
import * as minorMode from "./minorMode";
import * as onboarding from "./onboarding";
import * as preferences from "./preferences";
import { bootstrapAuth, refreshAuthSession } from "./restore";
import "./renewal";
import * as signIn from "./signIn";
import * as signOut from "./signOut";
import { sessionStore, type SessionState } from "./state";
import * as verification from "./verification";

// Every export of the modules spread here is an action.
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
