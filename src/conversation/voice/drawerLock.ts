import { createContext, useContext, useEffect } from "react";

/** Keeps the drawer around a chat from being pulled out. Other screens have none. */
export const DrawerLockContext = createContext<(locked: boolean) => void>(() => undefined);

/** While `locked`, the finger on the screen has something else to do than to pull out the drawer. */
export function useDrawerLock(locked: boolean): void {
  const lock = useContext(DrawerLockContext);
  useEffect(() => {
    if (!locked) return;
    lock(true);
    return () => lock(false);
  }, [lock, locked]);
}
