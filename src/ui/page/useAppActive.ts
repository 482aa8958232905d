import { useSyncExternalStore } from "react";
import { appState } from "@/platform/appState";

/** Whether the app is in the foreground. */
export const useAppActive = (): boolean => useSyncExternalStore(appState.subscribe, appState.isActive);
