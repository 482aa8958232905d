import { createContext, useContext, useEffect } from "react";
import { create } from "zustand";

const useOpenWindows = create(() => ({ windows: 0, notices: 0 }));

/** Set around what opens by itself. It doesn't count as a window, or it would close itself. */
export const NoticeContext = createContext(false);

export function useCountedWindow(isOpen: boolean): void {
  const kind = useContext(NoticeContext) ? "notices" : "windows";
  useEffect(() => {
    if (!isOpen) return;
    const count = (change: number) => useOpenWindows.setState((open) => ({ ...open, [kind]: open[kind] + change }));
    count(1);
    return () => count(-1);
  }, [isOpen, kind]);
}

/** Whether the user has a sheet, a dialog or a picture open, which nothing may cover by itself. */
export const useHasOpenWindow = (): boolean => useOpenWindows(({ windows }) => windows > 0);

/** Whether anything covers the pages: what is drawn on them can't be seen. */
export const usePagesCovered = (): boolean => useOpenWindows(({ windows, notices }) => windows + notices > 0);
