/*
 * Shares two settings with the tree below through separate contexts: the stored bubble preferences
 * and the system's wish for reduced transparency. Both providers start from a default, ask for the
 * real value after mounting and ignore an answer that comes after unmounting. Later, preferences
 * change through save, which normalizes, stores and then applies them, while transparency follows
 * the system's change events.
 */
import { createContext, useContext, useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { AccessibilityInfo } from "react-native";
import {
  defaultBubblePreferences,
  loadBubblePreferences,
  normalizeBubblePreferences,
  storeBubblePreferences,
  type BubblePreferences,
} from "./bubblePreferences";

type BubblePreferencesSetting = {
  preferences: BubblePreferences;
  /** The stored preferences have been read, or can't be. */
  ready: boolean;
  /** Stores, then applies; rejects and changes nothing when they can't be stored. */
  save: (preferences: BubblePreferences) => Promise<void>;
};

const BubblePreferencesContext = createContext<BubblePreferencesSetting>({
  preferences: defaultBubblePreferences,
  ready: false,
  // Outside a provider a save resolves without storing anything.
  save: async () => {},
});

export const useBubblePreferences = () => useContext(BubblePreferencesContext);

export function BubblePreferencesProvider({ children }: { children?: ReactNode }) {
  const [preferences, setPreferences] = useState(defaultBubblePreferences);
  const [ready, setReady] = useState(false);
  // A ref, because the load's callback must see a save made after the effect ran; a state value
  // would stay as it was in the first render.
  const hasSaved = useRef(false);
  useEffect(() => {
    let mounted = true;
    // A failed read keeps the defaults but still sets ready, so whoever waits for it isn't held up
    // for good.
    loadBubblePreferences()
      .then((stored) => {
        // What was saved while the stored record was being read is newer.
        if (mounted && !hasSaved.current) setPreferences(stored);
      })
      .catch(() => {})
      .finally(() => mounted && setReady(true));
    return () => {
      mounted = false;
    };
  }, []);
  const value = useMemo(
    () => ({
      preferences,
      ready,
      save: async (next: BubblePreferences) => {
        const normalized = normalizeBubblePreferences(next);
        await storeBubblePreferences(normalized);
        // Set only once storing has succeeded: after a failed save the record still being read is
        // the one to apply.
        hasSaved.current = true;
        setPreferences(normalized);
      },
    }),
    [preferences, ready],
  );
  return <BubblePreferencesContext.Provider value={value}>{children}</BubblePreferencesContext.Provider>;
}

const ReducedTransparencyContext = createContext(false);

/** Whether the system asks for opaque surfaces. */
export const useReducedTransparency = () => useContext(ReducedTransparencyContext);

export function BubbleAccessibilityProvider({ children }: { children?: ReactNode }) {
  const [reduced, setReduced] = useState(false);
  useEffect(() => {
    // Not every platform can be asked.
    if (!AccessibilityInfo.isReduceTransparencyEnabled) return;
    let mounted = true;
    AccessibilityInfo.isReduceTransparencyEnabled()
      .then((enabled) => mounted && setReduced(enabled))
      .catch(() => {});
    const subscription = AccessibilityInfo.addEventListener("reduceTransparencyChanged", setReduced);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, []);
  return <ReducedTransparencyContext.Provider value={reduced}>{children}</ReducedTransparencyContext.Provider>;
}
