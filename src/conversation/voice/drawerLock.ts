import { createContext, useContext, useEffect } from "react";

/** Keeps the drawer around a chat from being pulled out. Other screens have none. */
export const DrawerLockContext = createContext<(locked: boolean) => void>(() => undefined);

/** While `locked`, a swipe doesn't open the drawer, because the finger is being used for something else. */
export function useDrawerLock(locked: boolean): void {
  const lock = useContext(DrawerLockContext);
  useEffect(() => {
    if (!locked) return;
    lock(true);
    return () => lock(false);
  }, [lock, locked]);
}
