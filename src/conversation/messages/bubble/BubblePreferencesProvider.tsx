/*
 * Supplies bubbles with two independent values through contexts: the user's bubble preferences,
 * and whether the system wants less transparency. Defaults stand in for the preferences until the
 * stored ones are read; a save normalizes the new ones, writes them and then publishes them. The
 * accessibility value starts as false and follows the system while its provider is mounted.
 */
import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from "react";
import { AccessibilityInfo } from "react-native";
import { useStoredSetting } from "@/core/shared/useStoredSetting";
import {
  defaultBubblePreferences,
  loadBubblePreferences,
  normalizeBubblePreferences,
  storeBubblePreferences,
  type BubblePreferences,
} from "./bubblePreferences";

type BubblePreferencesSetting = {
  preferences: BubblePreferences;
  /** True once the stored preferences have been read, or turned out to be unreadable. */
  ready: boolean;
  /** Stores, then applies; rejects and changes nothing when they can't be stored. */
  save: (preferences: BubblePreferences) => Promise<void>;
};

/**
 * Without a provider above, readers get the defaults, `ready` stays false, and a save resolves
 * without storing anything.
 */
const BubblePreferencesContext = createContext<BubblePreferencesSetting>({
  preferences: defaultBubblePreferences,
  ready: false,
  save: async () => {},
});

export const useBubblePreferences = () => useContext(BubblePreferencesContext);

export function BubblePreferencesProvider({ children }: { children?: ReactNode }) {
  const [stored, setStored] = useStoredSetting(restorePreferences);
  // Keeps the same object until `stored` changes, so a render of the provider alone doesn't
  // re-render the context's readers.
  const value = useMemo(
    () => ({
      preferences: stored ?? defaultBubblePreferences,
      ready: stored !== undefined,
      save: async (next: BubblePreferences) => {
        // The normalized form is both written and applied, so the bubbles match what a later load
        // starts from.
        const normalized = normalizeBubblePreferences(next);
        await storeBubblePreferences(normalized);
        setStored(normalized);
      },
    }),
    [stored, setStored],
  );
  return <BubblePreferencesContext.Provider value={value}>{children}</BubblePreferencesContext.Provider>;
}

/**
 * A failed read turns into the defaults instead of a rejection, so the setting still gets a value
 * and `ready` can become true.
 */
const restorePreferences = () => loadBubblePreferences().catch(() => defaultBubblePreferences);

const ReducedTransparencyContext = createContext(false);

/** Whether the system asks for opaque surfaces. */
export const useReducedTransparency = () => useContext(ReducedTransparencyContext);

export function BubbleAccessibilityProvider({ children }: { children?: ReactNode }) {
  const [reduced, setReduced] = useState(false);
  useEffect(() => {
    // Not every platform can be asked.
    if (!AccessibilityInfo.isReduceTransparencyEnabled) return;
    // The first answer is asynchronous and may arrive after unmounting; the flag then drops it.
    let mounted = true;
    // If the query fails, the current value simply stays.
    AccessibilityInfo.isReduceTransparencyEnabled()
      .then((enabled) => mounted && setReduced(enabled))
      .catch(() => {});
    // Later changes arrive here, and the new boolean goes straight to the setter.
    const subscription = AccessibilityInfo.addEventListener("reduceTransparencyChanged", setReduced);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, []);
  return <ReducedTransparencyContext.Provider value={reduced}>{children}</ReducedTransparencyContext.Provider>;
}
