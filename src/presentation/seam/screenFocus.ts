import { NavigationContext } from "expo-router/react-navigation";
import { useCallback, useContext, useSyncExternalStore } from "react";

/** Whether the screen around is the one in front; outside any navigator there is only one, so it is. */
export function useScreenFocused(): boolean {
  const navigation = useContext(NavigationContext);
  const subscribe = useCallback(
    (changed: () => void) => {
      const ends = [navigation?.addListener("focus", changed), navigation?.addListener("blur", changed)];
      return () => ends.forEach((end) => end?.());
    },
    [navigation],
  );
  const focused = () => navigation?.isFocused() ?? true;
  return useSyncExternalStore(subscribe, focused, focused);
}
