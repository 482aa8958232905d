import { useNavigation } from "expo-router";
import { useEffect, useEffectEvent } from "react";

/** Once the page is gone for good: not while another one covers it, nor when it is drawn anew. */
export function usePageLeft(onLeft: () => void): void {
  const navigation = useNavigation();
  const tell = useEffectEvent(onLeft);
  useEffect(() => {
    const stop = navigation.addListener("removed", () => tell());
    // The word comes right after the page has been taken down.
    return () => queueMicrotask(stop);
  }, [navigation]);
}
