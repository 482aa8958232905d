import { createContext, useContext, useEffect } from "react";
import { create } from "zustand";

const useWindowCount = create(() => 0);

/** Set around what opens by itself. It doesn't count as a window, or it would close itself. */
export const NoticeContext = createContext(false);

export function useCountedWindow(isOpen: boolean): void {
  const isNotice = useContext(NoticeContext);
  useEffect(() => {
    if (!isOpen || isNotice) return;
    useWindowCount.setState((count) => count + 1, true);
    return () => useWindowCount.setState((count) => count - 1, true);
  }, [isOpen, isNotice]);
}

/** Whether the user has a sheet, a dialog or a picture open, which nothing may cover by itself. */
export const useHasOpenWindow = (): boolean => useWindowCount((count) => count > 0);
