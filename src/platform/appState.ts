/*
 * Reduces React Native's app state to a boolean: only "active" counts as foreground, so "inactive"
 * and "background" both give false.
 */
import { AppState } from "react-native";
import type { AppActivity } from "./appState.types";

export const appState: AppActivity = {
  isActive: () => AppState.currentState === "active",
  subscribe(listener) {
    const subscription = AppState.addEventListener("change", (state) => listener(state === "active"));
    return () => subscription.remove();
  },
};
