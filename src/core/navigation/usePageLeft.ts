import { useNavigation } from "expo-router";
import { useEffect, useEffectEvent } from "react";

/** Calls `onLeft` once the page is removed from its stack, not when it is covered by another page or drawn anew. */
export function usePageLeft(onLeft: () => void): void {
  const navigation = useNavigation();
  const tell = useEffectEvent(onLeft);
  useEffect(() => {
    const stop = navigation.addListener("removed", () => tell());
    // The "removed" event comes right after the page has unmounted, so the listener has to stay a moment longer.
    return () => queueMicrotask(stop);
  }, [navigation]);
}
